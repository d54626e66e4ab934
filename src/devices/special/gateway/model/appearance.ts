/*
 * Turns what a gateway says about looks into icons and colours that the app can draw. A semantic
 * gives the usual look, thresholds may change the colour by value, and icon names are translated
 * to known glyphs. The functions are meant to be chained: the look of the semantic is handed on as
 * the fallback of the other two. Unknown names and malformed thresholds lead to a fallback and not
 * to an error.
 */
import { isPlainRecord } from '../../../../core/model/records';
import type { IconName } from '../../../../ui/text/AppIcon';
import { isFiniteNumber, isSafeColor } from './format';

/** What a value stands for in the plant. */
const SEMANTICS = {
  generic: { icon: 'view-grid-outline', color: null },
  temperature: { icon: 'thermometer', color: '#EF6C00' },
  humidity: { icon: 'water-percent', color: '#0284C7' },
  pressure: { icon: 'gauge', color: '#7C3AED' },
  flow: { icon: 'water-outline', color: '#0891B2' },
  level: { icon: 'waves-arrow-up', color: '#2563EB' },
  voltage: { icon: 'flash-outline', color: '#D97706' },
  current: { icon: 'current-ac', color: '#7C3AED' },
  power: { icon: 'lightning-bolt-outline', color: '#EA580C' },
  energy: { icon: 'transmission-tower', color: '#16A34A' },
  frequency: { icon: 'sine-wave', color: '#4F46E5' },
  speed: { icon: 'speedometer', color: '#0D9488' },
  position: { icon: 'tune-vertical', color: '#2563EB' },
  counter: { icon: 'counter', color: '#475569' },
  runtime: { icon: 'clock-outline', color: '#475569' },
  alarm: { icon: 'alert-outline', color: '#DC2626' },
  status: { icon: 'information-outline', color: '#64748B' },
  setpoint: { icon: 'target', color: '#7C3AED' },
} as const satisfies Record<string, { icon: IconName; color: string | null }>;

/**
 * Derived from the table, so a new entry there extends this type, the guard and the list together.
 */
export type GatewaySemantic = keyof typeof SEMANTICS;

/**
 * Looks at own keys, so inherited names such as "toString" do not pass as semantics.
 */
export const isSemantic = (name: string): name is GatewaySemantic => Object.hasOwn(SEMANTICS, name);

/**
 * The filter removes nothing; it narrows the plain strings of Object.keys to the type. The order
 * is that of the table.
 */
export const MODBUS_GATEWAY_SEMANTICS: readonly GatewaySemantic[] = Object.freeze(
  Object.keys(SEMANTICS).filter(isSemantic),
);

export function modbusGatewaySemanticIcon(semantic: string): IconName {
  return SEMANTICS[isSemantic(semantic) ? semantic : 'generic'].icon;
}

export function modbusGatewaySemanticColor(semantic: string, fallback: string): string {
  // An unknown semantic and one whose colour is null, such as generic, both end at the fallback.
  return (isSemantic(semantic) && SEMANTICS[semantic].color) || fallback;
}

interface Colored {
  readonly color: string;
  /**
   * Entries are left unknown on purpose of the type: the function below checks each one before
   * using it.
   */
  readonly thresholds: readonly unknown[];
}

/** Of all thresholds that the value has reached the last one in the list gives the colour. */
export function modbusGatewayThresholdColor(
  { color, thresholds }: Colored,
  value: unknown,
  fallback: string,
): string {
  // The colour to start from, which remains if no threshold applies.
  const own = isSafeColor(color) ? color : fallback;
  // Texts, booleans and null cannot be compared with a threshold, so they keep the colour of the
  // point.
  if (!isFiniteNumber(value)) return own;
  // The order of the list decides, not the size of the limits: with limits 50 and then 20, a value
  // of 60 reaches both and takes the colour of 20. A value equal to a limit has reached it.
  return thresholds.reduce<string>((held, threshold) => {
    // A malformed entry is passed over and the colour found so far is kept.
    if (!isPlainRecord(threshold) || !isSafeColor(threshold.color)) return held;
    return isFiniteNumber(threshold.value) && value >= threshold.value ? threshold.color : held;
  }, own);
}

/** The names of gateways for icons, where they differ from the glyph. */
const RENAMED: Readonly<Record<string, IconName>> = {
  pump: 'water-pump',
  lightning: 'lightning-bolt',
  pressure: 'gauge-low',
  settings: 'cog-outline',
  button: 'gesture-tap-button',
  'heat-wave': 'fire',
};

const SAME_NAME: readonly IconName[] = [
  'factory',
  'thermometer',
  'gauge',
  'power',
  'power-off',
  'valve',
  'fan',
  'water',
  'snowflake',
  'view-grid-outline',
  'water-percent',
  'water-outline',
  'waves-arrow-up',
  'flash-outline',
  'current-ac',
  'lightning-bolt-outline',
  'transmission-tower',
  'sine-wave',
  'speedometer',
  'tune-vertical',
  'counter',
  'clock-outline',
  'alert-outline',
  'information-outline',
  'target',
];

/**
 * Renamed entries come last and would win over an equal name above. An icon called "pressure"
 * becomes 'gauge-low', unlike the 'gauge' of the semantic with that name.
 */
const ICONS = new Map<string, IconName>([
  ...SAME_NAME.map((name) => [name, name] as const),
  ...Object.entries(RENAMED),
]);

/** The glyph for a name that a gateway sent. Other names than these cannot be relied on. */
export function modbusGatewayIconName(
  name: string,
  fallback: IconName = 'view-grid-outline',
): IconName {
  // The match is exact, so an empty name or other capitals give the fallback.
  return ICONS.get(name) ?? fallback;
}
