import type { Channel } from '../../core/model/types';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import type { IconName } from '../../ui/text/AppIcon';
import { DeviceWidget } from '../card/DeviceWidget';
import { useConventionalDeviceController } from '../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../host/deviceWidgetProps';
import { channelTileState } from '../tiles/channelTileState';
import { DeviceControlGrid } from '../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../tiles/DeviceDetails';
import { formatDeviceMetric } from '../tiles/deviceMetric';
import { DeviceMetricTile } from '../tiles/DeviceMetricTile';
import { SwitchTile } from '../tiles/SwitchTile';

interface Reading {
  key: string;
  label: PlainTextKey;
  unit: string;
  icon: IconName;
  fractionDigits: number;
}

const READINGS: readonly Reading[] = [
  {
    key: 'voltage',
    label: 'home.device.voltage',
    unit: 'V',
    icon: 'sine-wave',
    fractionDigits: 1,
  },
  { key: 'power', label: 'home.device.power', unit: 'W', icon: 'flash-outline', fractionDigits: 1 },
  {
    key: 'current',
    label: 'home.device.current',
    unit: 'A',
    icon: 'current-ac',
    fractionDigits: 2,
  },
];

/** The cell of the switch, beside those of the readings. */
const POWER = 'power' as const;

/** Without channels the plug still shows, with everything unknown. */
const NO_CHANNEL: Channel = { index: 0, data: {} };

/** A plug that measures what it gives. */
export function PlugTaviroDevice(props: DeviceWidgetProps) {
  const { reg } = props;
  const controller = useConventionalDeviceController(props);
  const channel = controller.channels[0] ?? NO_CHANNEL;
  const { on, known } = channelTileState({ channel });
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={on}
      isUnknown={!known}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={4}
          gap={6}
          items={[POWER, ...READINGS]}
          renderItem={(item) =>
            item === POWER ? (
              <SwitchTile minimal {...{ reg, controller, channel }} />
            ) : (
              <ReadingTile compact reading={item} channel={channel} />
            )
          }
        />
      )}
    >
      <DeviceDetails online={controller.online}>
        <SectionTitle>{i18n.t('home.deviceControls')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          columns={2}
          items={[POWER, null]}
          renderItem={() => <SwitchTile {...{ reg, controller, channel }} />}
        />
        <SectionTitle>{i18n.t('home.taviroLiveMetrics')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          columns={3}
          gap={8}
          items={READINGS}
          renderItem={(reading) => <ReadingTile {...{ reading, channel }} />}
        />
      </DeviceDetails>
    </DeviceWidget>
  );
}

function ReadingTile({
  reading: { key, label, unit, icon, fractionDigits },
  channel,
  compact = false,
}: {
  reading: Reading;
  channel: Channel;
  compact?: boolean;
}) {
  return (
    <DeviceMetricTile
      compact={compact}
      label={i18n.t(label)}
      value={formatDeviceMetric(channel.data[key], fractionDigits)}
      unit={unit}
      icon={icon}
    />
  );
}
