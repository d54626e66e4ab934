import type { ChannelData } from '../records.ts';

const DISPLAY = { control: 'auto', show_history: false, show_description: true };
const HISTORY = { enabled: false, default_range: '24h', chart: 'line' };

// Every datapoint holds all of these; the rows below say what differs.
export const PLAIN: ChannelData = {
  kind: 'modbus_datapoint',
  schema: 2,
  configured: true,
  enabled: true,
  revision: 1,
  datapoint_id: '',
  key: '',
  title: '',
  description: '',
  group: '',
  sort_index: 0,
  semantic: 'generic',
  widget: 'indicator',
  size: 'medium',
  color: '#64748B',
  icon: 'view-grid-outline',
  unit: '',
  decimals: 0,
  writable: false,
  confirm: false,
  options: [],
  thresholds: [],
  display: DISPLAY,
  history: HISTORY,
  value: null,
  quality: 1,
  online: true,
};

const choice = (value: string, label: string, icon: string, color: string) => ({
  value,
  label,
  icon,
  color,
});

interface Row extends ChannelData {
  title: string;
  group: string;
  description?: string;
  error?: string;
  options?: readonly ReturnType<typeof choice>[];
}

const ROWS: readonly Row[] = [
  {
    key: 'supply',
    title: 'Supply temperature',
    description: 'Water that leaves the boiler',
    group: 'Heating',
    semantic: 'temperature',
    widget: 'gauge',
    size: 'large',
    color: '#EF6C00',
    icon: 'thermometer',
    unit: '°C',
    decimals: 1,
    minimum: 10,
    maximum: 90,
    thresholds: [
      { value: 60, color: '#F59E0B' },
      { value: 80, color: '#DC2626' },
    ],
    display: { ...DISPLAY, control: 'readonly', show_history: true },
    history: { ...HISTORY, enabled: true },
    value: 48.5,
  },
  {
    key: 'burner_alarm',
    title: 'Burner alarm',
    group: 'Heating',
    semantic: 'alarm',
    color: '#DC2626',
    icon: 'alert-outline',
    display: { ...DISPLAY, control: 'readonly' },
    value: false,
  },
  {
    key: 'pump',
    title: 'Circulation pump',
    group: 'Heating',
    semantic: 'status',
    widget: 'boolean',
    color: '#0891B2',
    icon: 'pump',
    writable: true,
    display: { ...DISPLAY, control: 'toggle' },
    value: true,
  },
  {
    key: 'valve',
    title: 'Mixing valve',
    group: 'Heating',
    semantic: 'position',
    widget: 'number',
    color: '#2563EB',
    icon: 'tune-vertical',
    unit: '%',
    writable: true,
    minimum: 0,
    maximum: 100,
    step: 1,
    display: { ...DISPLAY, control: 'slider' },
    value: 35,
  },
  {
    key: 'curve',
    title: 'Heating curve',
    description: 'Steeper for a colder house',
    group: 'Heating',
    semantic: 'setpoint',
    widget: 'number',
    color: '#7C3AED',
    icon: 'target',
    decimals: 2,
    writable: true,
    minimum: 0.25,
    maximum: 4,
    step: 0.25,
    display: { ...DISPLAY, control: 'stepper' },
    value: 1.5,
  },
  {
    key: 'programme',
    title: 'Programme',
    group: 'Operation',
    widget: 'select',
    color: '#16A34A',
    icon: 'calendar-clock',
    writable: true,
    options: [
      choice('day', 'Day', 'weather-sunny', '#F59E0B'),
      choice('night', 'Night', 'weather-night', '#4F46E5'),
      choice('away', 'Away', 'home-export-outline', '#64748B'),
    ],
    display: { ...DISPLAY, control: 'dropdown' },
    value: 'day',
  },
  {
    key: 'label',
    title: 'Panel text',
    group: 'Operation',
    widget: 'text',
    icon: 'form-textbox',
    writable: true,
    value: 'Plant room',
  },
  {
    key: 'lamp_test',
    title: 'Lamp test',
    group: 'Operation',
    widget: 'button',
    icon: 'lightbulb-outline',
    writable: true,
    display: { ...DISPLAY, control: 'buttons' },
  },
  {
    key: 'restart',
    title: 'Restart controller',
    description: 'Heating pauses for two minutes',
    group: 'Operation',
    widget: 'command',
    color: '#DC2626',
    icon: 'restart',
    writable: true,
    confirm: true,
    display: { ...DISPLAY, control: 'buttons' },
  },
  {
    key: 'bleed',
    title: 'Bleed valve',
    group: 'Operation',
    widget: 'pulse',
    color: '#0891B2',
    icon: 'pulse',
    writable: true,
    display: { ...DISPLAY, control: 'buttons' },
  },
  {
    key: 'energy',
    title: 'Heat meter',
    description: 'Can be set when the meter was replaced',
    group: 'Meters',
    semantic: 'counter',
    widget: 'number',
    color: '#475569',
    icon: 'counter',
    unit: 'Wh',
    writable: true,
    value: 12345678901234567890n,
  },
  {
    key: 'outside',
    title: 'Outside temperature',
    group: 'Meters',
    semantic: 'temperature',
    color: '#EF6C00',
    icon: 'thermometer',
    unit: '°C',
    decimals: 1,
    display: { ...DISPLAY, control: 'readonly' },
    value: 7.5,
    quality: 2,
  },
  {
    key: 'flow',
    title: 'Flow rate',
    group: 'Meters',
    semantic: 'flow',
    color: '#0891B2',
    icon: 'water-outline',
    unit: 'l/h',
    display: { ...DISPLAY, control: 'readonly' },
    quality: 3,
    error: 'Sensor does not answer',
  },
];

function idOf(place: number): string {
  return `3f2b8c1e-5d4a-4e6f-9a7b-0c1d2e3f4a${(0x10 + place).toString(16)}`;
}

/**
 * Data of the gateway's channels by slot: the datapoints, one that was removed and one free slot.
 * `say` puts their texts into the household's language.
 */
export function gatewayStart(say: (english: string) => string): ChannelData[] {
  const points = ROWS.map((row, place) => ({
    ...PLAIN,
    datapoint_id: idOf(place),
    sort_index: place * 10,
    ...row,
    ...textsOf(row, say),
  }));
  const removed = {
    kind: 'modbus_datapoint',
    schema: 2,
    configured: false,
    enabled: false,
    datapoint_id: idOf(ROWS.length),
    revision: 2,
  };
  return [...points, removed, {}];
}

function textsOf(row: Row, say: (english: string) => string) {
  const { title, description, group, error, options } = row;
  return {
    title: say(title),
    group: say(group),
    ...(description && { description: say(description) }),
    ...(error && { error: say(error) }),
    ...(options && { options: options.map((option) => ({ ...option, label: say(option.label) })) }),
  };
}
