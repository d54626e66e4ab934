import { isRTL } from '../../i18n/direction';
import type { controlKeys as OnPhone } from './controlKeys';

const PRESSED_BY_SPACE = ['button', 'menuitem'];

/** What the browser leaves out: Enter on links, the space bar on switches and choices, arrows within a group. */
export const controlKeys: typeof OnPhone = (role) =>
  PRESSED_BY_SPACE.includes(role) ? {} : { onKeyDown: ({ nativeEvent }) => work(nativeEvent) };

function work(event: unknown): void {
  if (!(event instanceof KeyboardEvent && event.target instanceof HTMLElement)) return;
  const control = event.target;
  const next = control.role === 'radio' ? neighbour(control, event.key) : undefined;
  const press = control.role === 'link' ? 'Enter' : ' ';
  if (event.key !== press && !next) return;
  event.preventDefault();
  // An arrow only looks at the next choice: choosing may restart the app or move a device.
  if (next) next.focus();
  else control.click();
}

const isField = (target: EventTarget | null) =>
  target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement;

/** A key that is still held would go on to press whatever has the focus by now. */
window.addEventListener(
  'keydown',
  (event) => {
    const presses = event.key === 'Enter' || (event.key === ' ' && !isField(event.target));
    if (!event.repeat || !presses || event.target instanceof HTMLTextAreaElement) return;
    event.preventDefault();
    event.stopPropagation();
  },
  { capture: true },
);

function neighbour(control: HTMLElement, key: string): HTMLElement | undefined {
  const forwards = isRTL() ? 'ArrowLeft' : 'ArrowRight';
  const backwards = isRTL() ? 'ArrowRight' : 'ArrowLeft';
  const step = { ArrowDown: 1, [forwards]: 1, ArrowUp: -1, [backwards]: -1 }[key];
  const group = control.closest('[role=radiogroup]');
  if (!step || !group) return undefined;
  const choices = [...group.querySelectorAll<HTMLElement>('[role=radio]:not([aria-disabled])')];
  return choices.at((choices.indexOf(control) + step) % choices.length);
}
