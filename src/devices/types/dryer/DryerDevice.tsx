import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { DeviceWidget } from '../../card/DeviceWidget';
import { firstChannelOf, type DeviceChannel } from '../../commands/deviceChannel';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { DevicePanel } from '../../tiles/DevicePanel';
import { DRYER_LEVELS, readDryerLevel, type DryerLevel } from './dryerLevels';

/** Warms towels at one of three levels. */
export function DryerDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const channel = firstChannelOf(controller);
  const current = readDryerLevel(channel.data);
  const isWarm = !!current && current.value > 0;
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={isWarm}
      isUnknown={!current}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={4}
          gap={6}
          items={DRYER_LEVELS}
          renderItem={(level) => <LevelTile compact {...{ level, current, channel }} />}
        />
      )}
    >
      <DeviceDetails online={controller.online}>
        <DevicePanel
          icon={props.icon}
          label={i18n.t('home.dryerCurrent')}
          title={i18n.t(current?.label ?? 'home.dryerUnavailable')}
          tone={isWarm ? 'accent' : 'textSecondary'}
        />
        <SectionTitle>{i18n.t('home.dryerControls')}</SectionTitle>
        <DeviceControlGrid
          gap={8}
          items={DRYER_LEVELS}
          renderItem={(level) => <LevelTile {...{ level, current, channel }} />}
        />
      </DeviceDetails>
    </DeviceWidget>
  );
}

interface LevelProps {
  level: DryerLevel;
  current?: DryerLevel;
  channel: DeviceChannel;
  compact?: boolean;
}

function LevelTile({ level, current, channel, compact }: LevelProps) {
  const { value, icon } = level;
  const label = i18n.t(level.label);
  const number = i18n.t('home.dryerLevel', { level: localizeDigits(value) });
  return (
    <DeviceCommandTile
      {...channel.stateOf((patch) => patch['value'] === value)}
      compact={compact}
      label={label}
      description={value === 0 ? i18n.t('home.dryerStopped') : number}
      accessibilityLabel={compact ? `${label}, ${number}` : label}
      icon={icon}
      active={level === current}
      onPress={() => channel.send({ value })}
    />
  );
}
