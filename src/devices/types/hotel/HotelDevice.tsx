import type { PlainRecord } from '../../../core/model/types';
import { countText } from '../../../i18n/countText';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';
import { DeviceWidget } from '../../card/DeviceWidget';
import { firstChannelOf, type DeviceChannel } from '../../commands/deviceChannel';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { formatDeviceMetric, readFlag } from '../../tiles/deviceMetric';
import { DeviceMetricTile, type DeviceMetricTileProps } from '../../tiles/DeviceMetricTile';
import { DevicePanel } from '../../tiles/DevicePanel';
import { HotelClimatePanel } from './HotelClimatePanel';
import {
  HOTEL_SERVICES,
  type HotelLight,
  type HotelState,
  type HotelVariant,
  readHotelState,
} from './hotelState';

/** A hotel room: its lights and climate, and what the guest and the fire alarm say. */
export function HotelDevice({
  variant = 'hotel',
  ...props
}: DeviceWidgetProps & { variant?: HotelVariant }) {
  const controller = useConventionalDeviceController(props);
  const channel = firstChannelOf(controller);
  const state = readHotelState(channel.data);
  const { fireAlarm, lights, climates } = state;
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={fireAlarm || lights.some(({ active }) => active)}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={4}
          gap={6}
          items={summaryOf(state, channel.data, variant)}
          renderItem={(reading) => <DeviceMetricTile compact {...reading} />}
        />
      )}
    >
      <DeviceDetails wide online={controller.online}>
        {fireAlarm ? (
          <DevicePanel
            alert
            icon="fire-alert"
            title={i18n.t('home.hotelFireDetected')}
            hint={i18n.t('home.hotelFireHint')}
            tone="danger"
          />
        ) : null}
        <SectionTitle>{i18n.t('home.hotelRoomStatus')}</SectionTitle>
        <DeviceControlGrid
          items={statusOf(state, channel.data, variant)}
          renderItem={(reading) => <DeviceMetricTile {...reading} />}
        />
        <SectionTitle>{i18n.t('home.hotelLighting')}</SectionTitle>
        <DeviceControlGrid
          items={lights}
          renderItem={(light) => <LightTile {...{ light, channel }} />}
        />
        <SectionTitle>{i18n.t('home.hotelClimate')}</SectionTitle>
        {climates.map((climate) => (
          <HotelClimatePanel key={climate.index} {...{ climate, channel }} />
        ))}
      </DeviceDetails>
    </DeviceWidget>
  );
}

/** A hotel room whose guests call for tea and coffee. */
export function QuendaDevice(props: DeviceWidgetProps) {
  return <HotelDevice {...props} variant="quenda" />;
}

/** What the card shows. */
function summaryOf(
  state: HotelState,
  data: PlainRecord,
  variant: HotelVariant,
): DeviceMetricTileProps[] {
  const [first, second] = state.climates;
  const lit = state.lights.filter(({ active }) => active).length;
  return [
    {
      label: i18n.t('home.hotelRoomTemperature'),
      value: formatDeviceMetric(first?.temperature),
      unit: '°C',
    },
    second
      ? {
          label: i18n.t('home.hotelSecondTemperature'),
          value: formatDeviceMetric(second.temperature),
          unit: '°C',
        }
      : {
          label: i18n.t('home.hotelTarget'),
          value: formatDeviceMetric(first?.target, 0),
          unit: '°C',
        },
    { label: i18n.t('home.hotelLights'), value: localizeDigits(`${lit}/${state.lights.length}`) },
    { label: i18n.t('home.hotelStatus'), ...roomStatus(state, data, variant) },
  ];
}

/** A fire outranks whatever the guest asks for. */
function roomStatus(
  { fireAlarm }: HotelState,
  data: PlainRecord,
  variant: HotelVariant,
): Pick<DeviceMetricTileProps, 'value' | 'tone'> {
  if (fireAlarm) return { value: i18n.t('home.hotelFire'), tone: 'danger' };
  const count = HOTEL_SERVICES[variant].filter(({ key }) => readFlag(data[key])).length;
  return count > 0
    ? { value: countText('home.hotelRequestCount', count), tone: 'accent' }
    : { value: i18n.t('home.hotelReady') };
}

function statusOf(
  { fireAlarm, cardPresent }: HotelState,
  data: PlainRecord,
  variant: HotelVariant,
): DeviceMetricTileProps[] {
  const fire: DeviceMetricTileProps = {
    label: i18n.t('home.hotelFireAlarm'),
    value: i18n.t(fireAlarm ? 'home.hotelDetected' : 'home.hotelClear'),
    icon: fireAlarm ? 'fire-alert' : 'fire',
    tone: fireAlarm ? 'danger' : 'textSecondary',
  };
  const services = HOTEL_SERVICES[variant].map(({ key, label, icon }): DeviceMetricTileProps => {
    const isAsked = readFlag(data[key]);
    return {
      label: i18n.t(label),
      value: i18n.t(isAsked ? 'home.hotelRequested' : 'home.hotelNoRequest'),
      icon,
      tone: isAsked ? 'accent' : 'textSecondary',
    };
  });
  const card: DeviceMetricTileProps = {
    label: i18n.t('home.hotelRoomCard'),
    value: i18n.t(cardPresent ? 'home.hotelPresent' : 'home.hotelAbsent'),
    icon: 'card-account-details-outline',
    tone: cardPresent ? 'success' : 'textSecondary',
  };
  return variant === 'hotel' ? [fire, ...services, card] : [fire, ...services];
}

function LightTile({ light, channel }: { light: HotelLight; channel: DeviceChannel }) {
  const { key, isBedside, active } = light;
  const number = localizeDigits(light.number);
  const [on, off]: IconName[] = isBedside
    ? ['bed', 'bed-outline']
    : ['lightbulb-on', 'lightbulb-outline'];
  return (
    <DeviceCommandTile
      {...channel.stateOf((patch) => key in patch)}
      label={i18n.t(isBedside ? 'home.hotelBedsideLight' : 'home.hotelLight', { number })}
      description={i18n.t(active ? 'public.on' : 'public.off')}
      icon={active ? on : off}
      active={active}
      onPress={() => channel.send({ [key]: !active })}
    />
  );
}
