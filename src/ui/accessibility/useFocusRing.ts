import { useState } from 'react';
import { isFocusVisible } from './focusVisible';

/** Which control of a group shows the keyboard's focus. A press by finger or mouse shows none. */
export function useFocusRing(disabled = false) {
  const [key, setKey] = useState<string | null>(null);
  const focusedKey = disabled ? null : key;
  return {
    focusedKey,
    focused: focusedKey !== null,
    focusProps: (control: string) => ({
      onFocus: (event: { target: unknown }) => {
        if (isFocusVisible(event.target)) setKey(control);
      },
      onBlur: () => setKey(null),
    }),
    clearFocus: () => setKey(null),
  };
}
