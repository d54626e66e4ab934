import type { pressBySpace as OnPhone } from './pressBySpace';

const OWN_PRESS = ['button', 'menuitem'];

/** The space bar presses buttons by itself, but not switches, check boxes and radio buttons. */
export const pressBySpace: typeof OnPhone = (role) =>
  OWN_PRESS.includes(role)
    ? {}
    : {
        onKeyDown({ nativeEvent }) {
          if (!(nativeEvent instanceof KeyboardEvent) || nativeEvent.key !== ' ') return;
          nativeEvent.preventDefault();
          if (nativeEvent.target instanceof HTMLElement) nativeEvent.target.click();
        },
      };
