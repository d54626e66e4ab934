import type { KnownKindName } from '../../core/model/deviceKinds';
import type { PlainRecord } from '../../core/model/types';

export interface DemoDevice {
  /** The data of each channel. */
  channels: readonly PlainRecord[];
  settings?: PlainRecord;
  /** Names of channels that a small tile has no room for. */
  hasLongNames?: true;
}

/** Every other output is on. */
const outputs = (count: number, more: PlainRecord = {}): PlainRecord[] =>
  Array.from({ length: count }, (_, index) => ({ value: index % 2 === 0 ? 1 : 0, ...more }));

/** A curtain takes no command before it has told how long it travels. */
const curtains = (count: number) => outputs(count, { duration: 30 });

/** Every fourth button of a remote is learned. */
const REMOTE: PlainRecord = {
  value: 0,
  pairing: 0,
  channel: 1,
  ...Object.fromEntries(
    Array.from({ length: 24 }, (_, at) => [`ch${at + 1}`, at % 4 === 0 ? 1 : 0]),
  ),
};

const hotelRoom = (roomType: number): PlainRecord => ({
  value: 1,
  room_type: roomType,
  fire_alarm: 0,
  ring_dnd: 0,
  ring_clean: 1,
  ring_laundry: 0,
  switch_card: 1,
  switch_ch1: 1,
  switch_ch2: 0,
  switch_ch3: 1,
  switch_ch4: 0,
  switch_ch5: 1,
  switch_ch6: 0,
  term1_temp: 23,
  term1_dtemp: 24,
  term1_fan: 2,
  term1_mode: 0,
  term2_temp: 24,
  term2_dtemp: 25,
  term2_fan: 4,
  term2_mode: 1,
});

/** What all datapoints of the demo gateway have in common. */
const datapoint = (at: number, own: PlainRecord, control: string): PlainRecord => ({
  kind: 'modbus_datapoint',
  schema: 2,
  configured: true,
  enabled: true,
  datapoint_id: `00000000-0000-4000-8000-${String(at + 1).padStart(12, '0')}`,
  revision: 1,
  description: 'Mock Modbus datapoint',
  group: 'Plant room',
  sort_index: at,
  size: 'medium',
  writable: true,
  confirm: false,
  thresholds: [],
  options: [],
  display: { control, show_history: false, show_description: true },
  history: { enabled: false, default_range: '24h', chart: 'line' },
  quality: 1,
  online: true,
  sampled_at: 1_788_134_400,
  ...own,
});

const DATAPOINTS = [
  datapoint(
    0,
    {
      key: 'supply_temperature',
      title: 'Supply temperature',
      semantic: 'temperature',
      widget: 'gauge',
      color: '#EF6C00',
      icon: 'thermometer',
      unit: '°C',
      decimals: 1,
      value: 48.5,
      minimum: 10,
      maximum: 90,
      step: 0.5,
    },
    'stepper',
  ),
  datapoint(
    1,
    {
      key: 'pump_enabled',
      title: 'Circulation pump',
      semantic: 'status',
      widget: 'boolean',
      color: '#16A34A',
      icon: 'pump',
      unit: '',
      decimals: 0,
      value: true,
    },
    'toggle',
  ),
  datapoint(
    2,
    {
      key: 'operation_mode',
      title: 'Operating mode',
      semantic: 'generic',
      widget: 'select',
      color: '#64748B',
      icon: 'tune',
      unit: '',
      decimals: 0,
      value: 'auto',
      options: [
        { value: 'auto', label: 'Auto', icon: 'autorenew', color: '#64748B' },
        { value: 'heat', label: 'Heat', icon: 'fire', color: '#EF6C00' },
      ],
    },
    'buttons',
  ),
];

export const DEMO_DEVICES: Readonly<Record<KnownKindName, DemoDevice>> = {
  plug: { channels: outputs(1) },
  switch1: { channels: outputs(1) },
  switch2: { channels: outputs(2) },
  switch3: { channels: outputs(3) },
  switch4: { channels: outputs(4), hasLongNames: true },
  cooler: { channels: [{ pump: 1, fan: 2 }] },
  thermostat: { channels: [{ value: 1, temp: 26, dtemp: 24, fan: 2, mode: 0 }] },
  curtain: { channels: curtains(1) },
  taviroPlug: { channels: [{ value: 1, power: 184, voltage: 221, current: 0.84 }] },
  rgbStrip: {
    channels: [{ value: 1, red: 78, green: 121, blue: 255, brightness: 72 }],
  },
  slm: { channels: [{ value: 1, noise: 38, sensitivity: 62 }] },
  irRemote: { channels: [{ ...REMOTE, temp: 25, humi: 42 }] },
  wcSwitch: {
    channels: outputs(4),
    settings: { lock: 0, backlight: 100, networkled: 1, localapi: 0, autoon: 0 },
  },
  singleDimmer: { channels: [{ value: 1, brightness: 76 }] },
  dualDimmer: {
    channels: [
      { value: 1, brightness: 76 },
      { value: 1, brightness: 42 },
    ],
  },
  bridge: { channels: [{ connected: 7, configured: 8, rules: 4, medium: 'wifi' }] },
  svCurtain: { channels: curtains(1) },
  dvCurtain: { channels: curtains(2) },
  ambrelCurtain: { channels: curtains(2) },
  relayBox: { channels: outputs(16) },
  shCurtain: { channels: curtains(1) },
  dhCurtain: { channels: curtains(2) },
  rfRemote: { channels: [REMOTE] },
  boiler: {
    channels: [
      {
        value: 1,
        power: 1,
        temp_water: 46,
        dtemp_water: 48,
        temp_radiator: 54,
        dtemp_radiator: 58,
        pressure: 1.4,
        summer_winter: 1,
        flame: 1,
        heater: 1,
        tap: 0,
        fault: 0,
      },
    ],
  },
  wcCurtain: { channels: curtains(3) },
  hotel: { channels: [hotelRoom(2)] },
  dryer: { channels: outputs(1) },
  quenda: { channels: [hotelRoom(0)] },
  soravel: {
    channels: [{ paired: Array.from({ length: 32 }, (_, at) => (at < 8 ? 7 : at < 12 ? 3 : 0)) }],
  },
  doorbell: {
    channels: [
      {
        free_brightness: 18,
        welcome_brightness: 55,
        trigger_brightness: 100,
        trigger_distance_mm: 220,
        welcome_distance_mm: 620,
        mode: 'welcome',
        ringing: false,
        distance_mm: 480,
      },
    ],
  },
  modbus: { channels: DATAPOINTS },
};
