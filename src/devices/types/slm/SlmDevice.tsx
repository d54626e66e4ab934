import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { AppText } from '../../../ui/text/AppText';
import { DeviceWidget } from '../../card/DeviceWidget';
import { type DeviceChannel, deviceChannelOf } from '../../commands/deviceChannel';
import { deviceStateReady } from '../../commands/deviceCommandBuilder';
import {
  type ConventionalDeviceController,
  useConventionalDeviceController,
} from '../../commands/useConventionalDeviceController';
import { canManageDeviceMechanisms } from '../../deviceAccess';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { channelDisplayName } from '../../tiles/channelDisplayName';
import { CommandStatus } from '../../tiles/CommandStatus';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile } from '../../tiles/DeviceMetricTile';
import { DevicePanel } from '../../tiles/DevicePanel';
import { DeviceSlider } from '../../tiles/DeviceSlider';
import { useSliderValue } from '../../tiles/useSliderValue';
import { readSlmState, SLM_LIMIT_MAX, slmSensitivityPatch, slmStatus } from './slmState';

const UNIT = 'dB';
const setsLimit = (patch: object) => 'sensitivity' in patch;

interface Monitor {
  name: string;
  channel: DeviceChannel;
  /** It has told all that its commands need. */
  isReady: boolean;
}

/** Listens how loud it is, and warns from a limit on. */
export function SlmDevice(props: DeviceWidgetProps) {
  const { reg } = props;
  const controller = useConventionalDeviceController(props);
  const [first = { data: {} }] = controller.channels;
  const monitor: Monitor = {
    name: channelDisplayName(first),
    channel: deviceChannelOf(controller, controller.channels[0]),
    isReady: deviceStateReady(reg, first),
  };
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={readSlmState(first.data).active}
      isUnknown={!monitor.isReady}
      card={() => <Readings compact {...monitor} />}
    >
      <SlmDetails {...{ controller, monitor }} />
    </DeviceWidget>
  );
}

/** The switch, the noise and the limit. */
function Readings({ name, channel, isReady, compact = false }: Monitor & { compact?: boolean }) {
  const { active, noise, sensitivity, exceeded } = readSlmState(channel.data);
  const { pending, error, disabled } = channel.stateOf((patch) => 'value' in patch);
  return (
    <DeviceControlGrid
      compact={compact}
      fixedColumns
      columns={3}
      gap={compact ? 6 : 8}
      items={[
        <DeviceCommandTile
          key="power"
          compact={compact}
          label={name}
          accessibilityLabel={`${name}, ${i18n.t('home.slmMonitorTab')}`}
          icon={active ? 'waveform' : 'power-standby'}
          active={active}
          pending={pending}
          error={error}
          disabled={disabled || !isReady}
          onPress={() => channel.send({ value: active ? 0 : 1 })}
        />,
        <DeviceMetricTile
          key="noise"
          compact={compact}
          label={i18n.t('home.slmNoise')}
          value={formatDeviceMetric(noise)}
          unit={UNIT}
          icon="volume-high"
          tone={exceeded ? 'danger' : undefined}
        />,
        <DeviceMetricTile
          key="limit"
          compact={compact}
          label={i18n.t('home.slmSensitivity')}
          value={formatDeviceMetric(sensitivity)}
          unit={UNIT}
          icon="tune-variant"
        />,
      ]}
      renderItem={(cell) => cell}
    />
  );
}

interface DetailsProps {
  controller: ConventionalDeviceController;
  monitor: Monitor;
}

function SlmDetails({ controller, monitor }: DetailsProps) {
  const canManage = canManageDeviceMechanisms(controller.access);
  const [isConfiguring, setIsConfiguring] = useState(false);
  if (isConfiguring && !canManage) setIsConfiguring(false);
  const { channel } = monitor;
  const { icon, text, tone } = slmStatus(readSlmState(channel.data));
  return (
    <DeviceDetails online={controller.online}>
      {canManage ? (
        <AppSegmented
          accessibilityLabel={i18n.t('home.slmModalTabs')}
          value={isConfiguring}
          onChange={setIsConfiguring}
          disabled={channel.freeStateOf(setsLimit).pending}
          options={[
            { value: false, label: i18n.t('home.slmMonitorTab'), icon: 'graphic-eq' },
            { value: true, label: i18n.t('home.slmConfigurationTab'), icon: 'tune' },
          ]}
        />
      ) : null}
      {isConfiguring ? (
        <LimitSlider {...monitor} />
      ) : (
        <>
          <SectionTitle>{i18n.t('home.slmLiveReadings')}</SectionTitle>
          <Readings {...monitor} />
          <DevicePanel icon={icon} title={i18n.t(text)} tone={tone} alert={tone === 'danger'} />
        </>
      )}
    </DeviceDetails>
  );
}

function LimitSlider({ channel, isReady }: Monitor) {
  const styles = useThemedStyles(makeStyles);
  const { pending, error, disabled } = channel.freeStateOf(setsLimit);
  const slider = useSliderValue({
    wanted: readSlmState(channel.wanted).sliderValue,
    onRelease: (level) => channel.send(slmSensitivityPatch(level)),
  });
  const title = i18n.t('home.slmSensitivityManagement');
  const level = isReady ? `${formatDeviceMetric(slider.value, 0)} ${UNIT}` : null;
  return (
    <DeviceSlider
      slider={slider}
      label={title}
      valueText={level ?? i18n.t('home.settings.feedback.unknown')}
      minimum={0}
      maximum={SLM_LIMIT_MAX}
      disabled={disabled || !isReady}
      failed={error !== false}
    >
      <View style={styles.heading}>
        <View style={styles.texts}>
          <SectionTitle>{title}</SectionTitle>
          <AppText style={styles.note}>{i18n.t('home.slmSensitivityDescription')}</AppText>
        </View>
        <CommandStatus pending={pending} error={!slider.isMoving && error} value={level ?? '—'} />
      </View>
    </DeviceSlider>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    heading: { flexDirection: row(), flexWrap: 'wrap', alignItems: 'center', gap: space.small },
    // Large text leaves the value no room beside the words.
    texts: { flex: 1, minWidth: 110 },
    note: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
