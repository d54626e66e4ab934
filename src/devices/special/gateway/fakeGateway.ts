import type { Channel, Device, PlainRecord, Registration } from '../../../core/model/types';

/** For tests: the name of a datapoint, by a number below 100. */
export const datapointID = (place: number) =>
  `3f2b8c1e-5d4a-4e6f-9a7b-0c1d2e3f4a${String(place).padStart(2, '0')}`;

/** The data of a writable number, with the given keys in place of its own. */
export function datapoint(fields: PlainRecord = {}): PlainRecord {
  return {
    kind: 'modbus_datapoint',
    schema: 2,
    configured: true,
    enabled: true,
    revision: 1,
    datapoint_id: datapointID(0),
    key: 'valve',
    title: 'Valve',
    description: '',
    group: '',
    sort_index: 0,
    semantic: 'generic',
    widget: 'number',
    size: 'medium',
    color: '#2563EB',
    icon: '',
    unit: '%',
    decimals: 0,
    writable: true,
    confirm: false,
    options: [],
    thresholds: [],
    display: { control: 'auto', show_history: false, show_description: true },
    history: { enabled: false, default_range: '24h', chart: 'line' },
    value: 10,
    quality: 1,
    online: true,
    ...fields,
  };
}

/** One channel for each set of fields; the datapoints have names of their own. */
export function gatewayChannels(points: readonly PlainRecord[], version = 1): Channel[] {
  return points.map((fields, index) => ({
    pk: 1000 + index,
    index,
    version,
    data: datapoint({ datapoint_id: datapointID(index), sort_index: index, ...fields }),
  }));
}

export function gatewayStatus(versions: PlainRecord, enabled = Object.keys(versions).length) {
  return { enabled_channels: enabled, version: versions, channel_capacity: 256 };
}

export function gatewayRegistration(device: Partial<Device> = {}): Registration {
  return {
    pk: 30,
    name: 'Plant',
    device: {
      pk: 130,
      device_id: 'sim-30',
      mac_address: '02:00:00:00:00:30',
      ui_type: 30,
      is_online: true,
      channels: gatewayChannels([{}, {}]),
      ...device,
    },
  };
}
