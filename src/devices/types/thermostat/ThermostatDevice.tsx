import { StyleSheet, View } from 'react-native';
import type { PlainRecord } from '../../../core/model/types';
import { ltrLayout, row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppIcon, type IconFamily, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { useLargeText } from '../../../ui/text/useLargeText';
import { DeviceWidget } from '../../card/DeviceWidget';
import {
  type ControlState,
  firstChannelOf,
  type DeviceChannel,
} from '../../commands/deviceChannel';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { CommandStatus } from '../../tiles/CommandStatus';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { DevicePanel } from '../../tiles/DevicePanel';
import { DeviceStepper } from '../../tiles/DeviceStepper';
import { degrees } from '../../tiles/deviceMetric';
import {
  FAN_SETTINGS,
  fanIcon,
  fanLabel,
  fanOption,
  isStep,
  mayStep,
  nextFan,
  readThermostatState,
  targetPatch,
  THERMOSTAT_MODES,
  type ThermostatState,
} from './thermostatState';

interface Parts {
  channel: DeviceChannel;
  state: ThermostatState;
}

/** Heats or cools a room to a target, with a fan. */
export function ThermostatDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const channel = firstChannelOf(controller);
  const state = readThermostatState(channel.data);
  const { mode, temperature, fan = 0, isComplete } = state;
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={fan > 0}
      isUnknown={!isComplete}
      card={() => <CardRow {...{ channel, state }} />}
    >
      <DeviceDetails online={controller.online}>
        <DevicePanel
          icon={mode?.icon ?? 'thermometer'}
          iconType={mode ? 'Ionicons' : undefined}
          label={i18n.t('home.thermostatCurrent')}
          title={degrees(temperature)}
          hint={mode && i18n.t(mode.label)}
        />
        <SectionTitle>{i18n.t('home.thermostatTarget')}</SectionTitle>
        <TargetStepper {...{ channel, state }} />
        <SectionTitle>{i18n.t('home.thermostatMode')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          columns={2}
          gap={8}
          items={THERMOSTAT_MODES}
          renderItem={({ value, label, icon }) => (
            <DeviceCommandTile
              {...control(
                { channel, state },
                channel.stateOf((patch) => patch['mode'] === value),
                { mode: value },
              )}
              label={i18n.t(label)}
              icon={icon}
              iconType="Ionicons"
              active={mode?.value === value}
            />
          )}
        />
        <SectionTitle>{i18n.t('home.thermostatFan')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          hasShortWords
          columns={FAN_SETTINGS.length}
          gap={6}
          items={FAN_SETTINGS}
          renderItem={(setting) => (
            <DeviceCommandTile
              {...control(
                { channel, state },
                channel.freeStateOf(({ fan: asked }) => asked === setting),
                { fan: setting },
              )}
              label={fanOption(setting)}
              accessibilityLabel={fanLabel(setting)}
              icon={fanIcon(setting)}
              active={state.fan === setting}
            />
          )}
        />
      </DeviceDetails>
    </DeviceWidget>
  );
}

/** How a control stands and what it sends: after a failure once more what had failed. */
function control(
  { channel, state }: Parts,
  { pending, error, disabled }: ControlState,
  patch: PlainRecord | null,
) {
  return {
    pending,
    error,
    disabled: disabled || !state.isComplete,
    onPress: () => (error ? channel.retry() : channel.send(patch)),
  };
}

function TargetStepper({ channel, state }: Parts) {
  const { target } = readThermostatState(channel.wanted);
  const { pending } = channel.freeStateOf((patch) => 'dtemp' in patch);
  const button = (direction: 1 | -1) => {
    const isOwn = (patch: PlainRecord) => isStep(state.target, direction, patch);
    const { disabled, error, onPress } = control(
      { channel, state },
      channel.freeStateOf(isOwn),
      targetPatch(target, direction),
    );
    return { error, onPress, disabled: disabled || !mayStep(target, direction) };
  };
  const [less, more] = [button(-1), button(1)];
  return (
    <DeviceStepper
      decrease={{ ...less, label: i18n.t('home.thermostatDecreaseTarget') }}
      increase={{ ...more, label: i18n.t('home.thermostatIncreaseTarget') }}
      onStep={(direction) => (direction === 1 ? more : less).onPress()}
    >
      <CommandStatus large live pending={pending} value={degrees(target)} />
    </DeviceStepper>
  );
}

function CardRow({ channel, state }: Parts) {
  const styles = useThemedStyles(makeStyles);
  const { temperature, target, mode } = state;
  const { fan } = readThermostatState(channel.wanted);
  const quickFan = control(
    { channel, state },
    channel.freeStateOf((patch) => 'fan' in patch),
    fan === undefined ? null : { fan: nextFan(fan) },
  );
  return (
    <View style={styles.card}>
      <Reading icon="thermometer" label={i18n.t('home.thermostatCurrent')} value={temperature} />
      <Reading
        icon={mode?.icon ?? 'thermostat'}
        iconType={mode ? 'Ionicons' : 'MaterialCommunityIcons'}
        label={i18n.t('home.thermostatTarget')}
        value={target}
      />
      <View style={styles.fan}>
        <DeviceCommandTile
          {...quickFan}
          compact
          goesOn
          label={fan === undefined ? '—' : fanOption(fan)}
          accessibilityLabel={fanLabel(fan)}
          icon={fanIcon(fan)}
          active={!!fan}
        />
      </View>
    </View>
  );
}

interface ReadingProps {
  icon: IconName;
  iconType?: IconFamily;
  label: string;
  value: number | null;
}

function Reading({ icon, iconType = 'MaterialCommunityIcons', label, value }: ReadingProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  return (
    <View
      accessible
      role="group"
      aria-label={`${label}: ${degrees(value)}`}
      style={[styles.reading, large && styles.wholeLine]}
    >
      <AppIcon name={icon} type={iconType} size={20} color={theme.textSecondary} />
      <View aria-hidden style={styles.texts}>
        <AppText numberOfLines={large ? undefined : 1} style={styles.label}>
          {label}
        </AppText>
        <AppText style={styles.value}>{degrees(value)}</AppText>
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...ltrLayout,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: space.small,
      pointerEvents: 'box-none',
    },
    wholeLine: { flexBasis: '100%' },
    reading: {
      flex: 1,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.tiny,
      pointerEvents: 'none',
    },
    texts: { flexShrink: 1 },
    label: {
      fontSize: textSize.tiny,
      lineHeight: 16,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
    value: {
      fontFamily: font.bold,
      fontSize: textSize.note,
      lineHeight: 19,
      textAlign: textStart(),
    },
    fan: { width: touchSize + space.small },
  });
