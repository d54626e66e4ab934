/** Build switches arrive as texts. */
export function isFeatureFlagEnabled(value: unknown): boolean {
  if (typeof value === 'string') return ['1', 'true'].includes(value.trim().toLowerCase());
  return value === true || value === 1;
}

/** Demo devices carry negative pks. Nothing is ever sent for them. */
export function isMockRegistrationPk(pk: unknown): boolean {
  const number = typeof pk === 'string' ? Number(pk) : pk;
  return typeof number === 'number' && Number.isInteger(number) && number < 0;
}

export const SHOW_MOCK_DEVICE_CARDS = isFeatureFlagEnabled(
  process.env.EXPO_PUBLIC_MOCK_DEVICE_CARDS,
);
export const SHOW_MOCK_SCENE_DEVICES = isFeatureFlagEnabled(
  process.env.EXPO_PUBLIC_MOCK_SCENE_DEVICES,
);
