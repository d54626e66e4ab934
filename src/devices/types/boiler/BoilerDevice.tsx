import { localizeDigits } from '../../../i18n/digits';
import { select } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { DeviceWidget } from '../../card/DeviceWidget';
import { firstChannelOf, type DeviceChannel } from '../../commands/deviceChannel';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile, type DeviceMetricTileProps } from '../../tiles/DeviceMetricTile';
import { DevicePanel } from '../../tiles/DevicePanel';
import { type BoilerState, readBoilerState } from './boilerState';
import { BoilerTemperatureControl } from './BoilerTemperatureControl';

/** Heats the water of a home, and in winter its rooms. */
export function BoilerDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const channel = firstChannelOf(controller);
  const state = readBoilerState(channel.data);
  const { water, target, heating, pressure } = readingsOf(state);
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={state.power}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={4}
          gap={6}
          items={[water, target, state.winter ? heating : pressure, 'power' as const]}
          renderItem={(item) =>
            item === 'power' ? (
              <PowerTile compact {...{ channel, state }} />
            ) : (
              <DeviceMetricTile compact {...item} />
            )
          }
        />
      )}
    >
      <DeviceDetails online={controller.online}>
        {state.faults.length === 0 ? null : (
          <DevicePanel
            alert
            icon="alert-outline"
            title={faultText(state.faults)}
            hint={i18n.t('home.boilerFaultHint')}
            tone="danger"
          />
        )}
        <SectionTitle>{i18n.t('home.boilerControls')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          columns={3}
          gap={8}
          items={['power', false, true] as const}
          renderItem={(item) =>
            item === 'power' ? (
              <PowerTile {...{ channel, state }} />
            ) : (
              <SeasonTile winter={item} {...{ channel, state }} />
            )
          }
        />
        <SectionTitle>{i18n.t('home.boilerReadings')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          columns={3}
          gap={8}
          items={[water, heating, pressure]}
          renderItem={(reading) => <DeviceMetricTile {...reading} />}
        />
        <SectionTitle>{i18n.t('home.boilerTemperatureTargets')}</SectionTitle>
        <BoilerTemperatureControl
          channel={channel}
          type="water"
          title={i18n.t('home.boilerWater')}
          icon="thermometer"
          temperature={state.waterTemperature}
        />
        {state.winter ? (
          <BoilerTemperatureControl
            channel={channel}
            type="radiator"
            title={i18n.t('home.boilerHeating')}
            icon="radiator"
            temperature={state.radiatorTemperature}
          />
        ) : null}
        <SectionTitle>{i18n.t('home.boilerLiveStatus')}</SectionTitle>
        <DeviceControlGrid
          items={statusOf(state)}
          renderItem={(reading) => <DeviceMetricTile {...reading} />}
        />
      </DeviceDetails>
    </DeviceWidget>
  );
}

function readingsOf(
  state: BoilerState,
): Record<'water' | 'target' | 'heating' | 'pressure', DeviceMetricTileProps> {
  const { waterTemperature, waterTarget, radiatorTemperature, pressure } = state;
  return {
    water: {
      label: i18n.t('home.boilerWater'),
      value: formatDeviceMetric(waterTemperature),
      unit: '°C',
      icon: 'thermometer',
    },
    target: {
      label: i18n.t('home.boilerTarget'),
      value: formatDeviceMetric(waterTarget, 0),
      unit: '°C',
      icon: 'thermometer',
    },
    heating: {
      label: i18n.t('home.boilerHeating'),
      value: formatDeviceMetric(radiatorTemperature),
      unit: '°C',
      icon: 'radiator',
    },
    pressure: {
      label: i18n.t('home.boilerPressure'),
      value: formatDeviceMetric(pressure, 2),
      unit: 'bar',
      icon: 'gauge',
    },
  };
}

const onOrOff = (isOn: boolean) => i18n.t(isOn ? 'public.on' : 'public.off');
const faultText = (codes: readonly number[]) =>
  i18n.t('home.boilerFault', { code: localizeDigits(codes.join(select('، E', ', E'))) });

function statusOf({ flame, heating, tap, faults }: BoilerState): DeviceMetricTileProps[] {
  return [
    {
      label: i18n.t('home.boilerFlame'),
      value: onOrOff(flame),
      icon: flame ? 'fire' : 'fire-off',
      tone: flame ? 'warning' : 'textSecondary',
    },
    {
      label: i18n.t('home.boilerHeating'),
      value: onOrOff(heating),
      icon: 'radiator',
      tone: heating ? 'accent' : 'textSecondary',
    },
    {
      label: i18n.t('home.boilerTap'),
      value: onOrOff(tap),
      icon: 'water-pump',
      tone: tap ? 'accentSecondary' : 'textSecondary',
    },
    faults.length === 0
      ? {
          label: i18n.t('home.boilerStatus'),
          value: i18n.t('home.boilerHealthy'),
          icon: 'check-circle-outline',
          tone: 'success',
        }
      : {
          label: i18n.t('home.boilerStatus'),
          value: faultText(faults),
          icon: 'alert-circle-outline',
          tone: 'danger',
        },
  ];
}

interface TileProps {
  channel: DeviceChannel;
  state: BoilerState;
}

function PowerTile({ channel, state: { power }, compact }: TileProps & { compact?: boolean }) {
  return (
    <DeviceCommandTile
      {...channel.stateOf((patch) => 'power' in patch)}
      compact={compact}
      label={i18n.t('home.boilerPower')}
      description={onOrOff(power)}
      icon={power ? 'power' : 'power-standby'}
      active={power}
      onPress={() => channel.send({ power: !power })}
    />
  );
}

function SeasonTile({ winter, channel, state }: TileProps & { winter: boolean }) {
  return (
    <DeviceCommandTile
      {...channel.stateOf((patch) => patch['summer_winter'] === winter)}
      label={i18n.t(winter ? 'home.boilerWinter' : 'home.boilerSummer')}
      description={i18n.t(winter ? 'home.boilerWaterAndHeating' : 'home.boilerDomesticWaterOnly')}
      icon={winter ? 'radiator' : 'weather-sunny'}
      active={state.winter === winter}
      onPress={() => channel.send({ summer_winter: winter })}
    />
  );
}
