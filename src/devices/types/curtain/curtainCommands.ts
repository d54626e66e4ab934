import type { PlainTextKey } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';

export type CurtainOrientation = 'standard' | 'vertical' | 'horizontal' | 'horizontal-reverse';

/** One direction of a curtain. */
export interface CurtainCommandSpec {
  /** 0 stops; which way 1 and 2 go depends on how the curtain hangs. */
  value: 0 | 1 | 2;
  labelKey: PlainTextKey;
  icon: IconName;
}

const stop: CurtainCommandSpec = { value: 0, labelKey: 'home.curtainStop', icon: 'stop' };
const left = { labelKey: 'public.left', icon: 'arrow-left' } as const;
const right = { labelKey: 'public.right', icon: 'arrow-right' } as const;

/** The directions as they stand on the screen, from the left to the right. */
const SPECS: Readonly<Record<CurtainOrientation, readonly CurtainCommandSpec[]>> = {
  standard: [
    { value: 1, labelKey: 'home.curtainOpen', icon: 'curtains' },
    stop,
    { value: 2, labelKey: 'home.curtainClose', icon: 'curtains-closed' },
  ],
  vertical: [
    { value: 1, labelKey: 'home.curtainUp', icon: 'arrow-up' },
    stop,
    { value: 2, labelKey: 'home.curtainDown', icon: 'arrow-down' },
  ],
  horizontal: [{ ...left, value: 1 }, stop, { ...right, value: 2 }],
  'horizontal-reverse': [{ ...left, value: 2 }, stop, { ...right, value: 1 }],
};

export function curtainCommandSpecs(
  orientation: CurtainOrientation = 'standard',
): readonly CurtainCommandSpec[] {
  return SPECS[orientation];
}
