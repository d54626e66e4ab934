import { StyleSheet, View } from 'react-native';
import { row } from '../../../i18n/direction';
import { percentSign } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { font, textSize } from '../../../theme/measures';
import { ColorPicker } from '../../../ui/color/ColorPicker';
import { AppText } from '../../../ui/text/AppText';
import { DeviceWidget } from '../../card/DeviceWidget';
import { type DeviceChannel, deviceChannelOf } from '../../commands/deviceChannel';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { channelDisplayName } from '../../tiles/channelDisplayName';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile } from '../../tiles/DeviceMetricTile';
import { ColorPreviewTile } from './ColorPreviewTile';
import { changedRgbFields, colorOf, normalizeRgbData } from './rgbState';

/** A strip of lights in any colour. */
export function RGBStripDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const [first = {}] = controller.channels;
  const channel = deviceChannelOf(controller, controller.channels[0]);
  const state = normalizeRgbData(channel.data);
  const color = colorOf(state);
  const isComplete = color !== null && state.value !== null;
  const power = (compact: boolean) => (
    <PowerTile
      {...{ channel, compact, isComplete }}
      isOn={state.value === 1}
      name={channelDisplayName(first)}
    />
  );
  const ofColor = channel.stateOf(isColorPatch);
  const preview = (compact: boolean) => (
    <ColorPreviewTile {...{ color, compact }} {...ofColor} onRetry={channel.retry} />
  );
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={state.value === 1}
      isUnknown={!isComplete}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={3}
          gap={6}
          items={[
            power(true),
            preview(true),
            <DeviceMetricTile
              key="brightness"
              compact
              label={i18n.t('home.rgbBrightness')}
              value={formatDeviceMetric(state.brightness, 0)}
              unit={percentSign()}
            />,
          ]}
          renderItem={(cell) => cell}
        />
      )}
    >
      <DeviceDetails online={controller.online}>
        <SectionTitle>{i18n.t('home.deviceControls')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          columns={2}
          items={[power(false), preview(false)]}
          renderItem={(cell) => cell}
        />
        <View style={[styles.heading, { flexDirection: row() }]}>
          <SectionTitle>{i18n.t('home.rgbColorAndBrightness')}</SectionTitle>
          <AppText style={styles.brightness}>
            {formatDeviceMetric(channel.wanted['brightness'], 0) + percentSign()}
          </AppText>
        </View>
        {isComplete ? (
          <StripPicker channel={channel} />
        ) : (
          <AppText>{i18n.t('home.settings.feedback.unknown')}</AppText>
        )}
      </DeviceDetails>
    </DeviceWidget>
  );
}

const isColorPatch = (patch: object) => !('value' in patch);

interface PowerProps {
  channel: DeviceChannel;
  name: string;
  isOn: boolean;
  isComplete: boolean;
  compact: boolean;
}

function PowerTile({ channel, name, isOn, isComplete, compact }: PowerProps) {
  const { pending, error, disabled } = channel.stateOf((patch) => !isColorPatch(patch));
  const light = i18n.t('home.dimmerPower');
  return (
    <DeviceCommandTile
      compact={compact}
      label={name}
      accessibilityLabel={`${name}, ${light}`}
      icon={isOn ? 'led-strip-variant' : 'led-strip'}
      active={isOn}
      pending={pending}
      error={error}
      disabled={disabled || !isComplete}
      onPress={() => channel.send({ value: isOn ? 0 : 1 })}
    />
  );
}

function StripPicker({ channel }: { channel: DeviceChannel }) {
  const { wanted, isUsable } = channel;
  const color = colorOf(normalizeRgbData(wanted));
  return color ? (
    <ColorPicker
      color={color}
      opacityLabel={i18n.t('home.rgbBrightness')}
      disabled={!isUsable}
      onComplete={(choice) => channel.send(changedRgbFields({ ...color, ...choice }, wanted))}
    />
  ) : null;
}

const styles = StyleSheet.create({
  heading: { alignItems: 'center', justifyContent: 'space-between' },
  brightness: { fontFamily: font.bold, fontSize: textSize.body, writingDirection: 'ltr' },
});
