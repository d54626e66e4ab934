import { Platform, type Role } from 'react-native';

export interface ControlState {
  disabled?: boolean;
  selected?: boolean;
  checked?: boolean | 'mixed';
  busy?: boolean;
  expanded?: boolean;
  invalid?: boolean;
}

export interface ControlValue {
  min?: number;
  max?: number;
  now?: number;
  text?: string;
}

const CHECKABLE: readonly (Role | undefined)[] = ['radio', 'checkbox', 'switch'];

/**
 * What a screen reader is told of a control, beside its role and label. Written as `aria-*`, which
 * both phones and browsers understand; a browser ignores `accessibilityState`.
 */
export function accessibilityProps(role?: Role, state?: ControlState, value?: ControlValue) {
  const checkable = CHECKABLE.includes(role);
  // A browser allows "selected" on few roles; a chosen button is a pressed one there.
  const chosenButton = role === 'button' && Platform.OS === 'web';
  return {
    'aria-disabled': state?.disabled,
    // A Pressable in a browser passes on only this one.
    accessibilityDisabled: state?.disabled,
    'aria-checked': state?.checked ?? (checkable ? state?.selected : undefined),
    'aria-selected': checkable || chosenButton ? undefined : state?.selected,
    'aria-pressed': chosenButton ? state?.selected : undefined,
    'aria-busy': state?.busy,
    'aria-expanded': state?.expanded,
    'aria-invalid': state?.invalid,
    'aria-valuemin': value?.min,
    'aria-valuemax': value?.max,
    'aria-valuenow': value?.now,
    'aria-valuetext': value?.text,
  };
}
