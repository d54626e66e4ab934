import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../i18n/direction';
import { localizeDigits, percentSign } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppText } from '../../../ui/text/AppText';
import { DeviceWidget } from '../../card/DeviceWidget';
import { deviceChannelOf, type DeviceChannel } from '../../commands/deviceChannel';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { channelDisplayName } from '../../tiles/channelDisplayName';
import { CommandStatus } from '../../tiles/CommandStatus';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile } from '../../tiles/DeviceMetricTile';
import { DeviceSlider } from '../../tiles/DeviceSlider';
import { useSliderValue } from '../../tiles/useSliderValue';
import { dimmerBrightnessPatch, dimmerPowerPatch, readDimmerState } from './dimmerState';

const OUTPUTS = 2;

interface Output {
  name: string;
  channel: DeviceChannel;
}

/** One or two lamps, each with its own brightness. */
export function DimmerDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const outputs = controller.channels.slice(0, OUTPUTS).map((channel) => ({
    name: channelDisplayName(channel),
    channel: deviceChannelOf(controller, channel),
  }));
  const empty = outputs.length ? null : <AppText>{i18n.t('home.noChannelState')}</AppText>;
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={outputs.some(({ channel }) => readDimmerState(channel.data).active)}
      card={() =>
        empty ?? (
          <DeviceControlGrid
            compact
            fixedColumns
            columns={2 * OUTPUTS}
            gap={6}
            items={outputs.flatMap((output) => [
              <PowerTile compact key="power" {...output} />,
              <LevelTile key="level" {...output} />,
            ])}
            renderItem={(cell) => cell}
          />
        )
      }
    >
      <DeviceDetails online={controller.online}>
        <SectionTitle>{i18n.t('home.dimmerControls')}</SectionTitle>
        {empty}
        {outputs.map((output, at) => (
          <DimmerChannelPanel key={at} {...output} />
        ))}
      </DeviceDetails>
    </DeviceWidget>
  );
}

function PowerTile({ name, channel, compact = false }: Output & { compact?: boolean }) {
  const { active } = readDimmerState(channel.data);
  const light = i18n.t('home.dimmerPower');
  return (
    <DeviceCommandTile
      {...channel.stateOf((patch) => 'value' in patch)}
      compact={compact}
      label={compact ? name : light}
      description={i18n.t(active ? 'public.on' : 'public.off')}
      accessibilityLabel={`${name}, ${light}`}
      icon={active ? 'lightbulb-on' : 'lightbulb-outline'}
      active={active}
      onPress={() => channel.send(dimmerPowerPatch(active))}
    />
  );
}

function LevelTile({ name, channel }: Output) {
  return (
    <DeviceMetricTile
      compact
      of={name}
      label={i18n.t('home.dimmerLevel')}
      value={formatDeviceMetric(readDimmerState(channel.data).brightness, 0)}
      unit={percentSign()}
    />
  );
}

/** Everything about one lamp. */
function DimmerChannelPanel({ name, channel }: Output) {
  const styles = useThemedStyles(makeStyles);
  const { pending, error, disabled } = channel.freeStateOf((patch) => 'brightness' in patch);
  const slider = useSliderValue({
    wanted: readDimmerState(channel.wanted).sliderValue,
    onRelease: (percent) => channel.send(dimmerBrightnessPatch(percent)),
  });
  const level = localizeDigits(slider.value);
  const percent = level + percentSign();
  const brightness = i18n.t('home.dimmerBrightness');
  return (
    <View style={styles.panel}>
      <View style={styles.heading}>
        <AppText style={styles.name}>{name}</AppText>
        <CommandStatus pending={pending} error={!slider.isMoving && error} value={percent} />
      </View>
      <DeviceControlGrid
        fixedColumns
        columns={2}
        gap={8}
        items={[
          <PowerTile key="power" {...{ name, channel }} />,
          <DeviceMetricTile
            key="brightness"
            of={name}
            label={brightness}
            value={level}
            unit={percentSign()}
            icon="brightness-6"
          />,
        ]}
        renderItem={(cell) => cell}
      />
      <DeviceSlider
        slider={slider}
        label={`${name}, ${brightness}`}
        valueText={percent}
        minimum={0}
        maximum={100}
        disabled={disabled}
        failed={error !== false}
      >
        <View aria-hidden style={styles.ends}>
          <AppText style={styles.end}>{i18n.t('home.dimmerLevel')}</AppText>
          <AppText style={styles.end}>{localizeDigits('0–100') + percentSign()}</AppText>
        </View>
      </DeviceSlider>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    panel: { gap: space.small },
    heading: { flexDirection: row(), alignItems: 'center', gap: space.small },
    name: { flex: 1, fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    ends: { flexDirection: row(), justifyContent: 'space-between' },
    end: { fontSize: textSize.small, color: theme.textSecondary, writingDirection: 'ltr' },
  });
