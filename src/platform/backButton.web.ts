import type * as native from './backButton';
import { afterFrame } from './idle';

/** Browsers without it do not tell their own button from the app going back: there it leaves the screen. */
const browser: Navigation | undefined = window.navigation;

const listeners: (() => boolean)[] = [];

export const onBackPress: typeof native.onBackPress = (listener) => {
  listeners.push(listener);
  return () => void listeners.splice(listeners.lastIndexOf(listener), 1);
};

/**
 * Below the first page of the app lie only other sites, and a step back to them ends the app unheard. So
 * the first page is written into the history twice. It takes a press before: browsers skip other entries.
 */
function keepPlaceBelow(): void {
  const here = browser?.currentEntry;
  if (!here || browser.entries()[here.index - 1]?.sameDocument) return;
  const state: unknown = history.state;
  history.replaceState({ ...Object(state), isFloor: true }, '');
  history.pushState(state, '');
}

/** The browser's own button is pressed, or a key or a gesture that stands for it. */
let isPressed = false;
/** The app's own place in the history, while the browser has stepped back from it and is sent there. */
let place: NavigationHistoryEntry | null = null;

browser?.addEventListener('navigate', ({ navigationType, userInitiated, destination }) => {
  isPressed = navigationType === 'traverse' && userInitiated && destination.sameDocument;
  // The app went on by itself meanwhile.
  if (navigationType === 'push') place = null;
  if (isPressed && listeners.length > 0) place ??= browser.currentEntry;
});

/** A step of the browser cannot be prevented: it is undone by another one, and no screen hears of them. */
function hear(step: PopStateEvent): void {
  const wasPressed = isPressed;
  isPressed = false;
  if (place) {
    step.stopImmediatePropagation();
    if (browser?.currentEntry?.key !== place.key) return goTo(place);
    place = null;
    if (!listeners.toReversed().some((listener) => listener())) history.back();
  } else if (wasPressed && Object(step.state).isFloor) {
    step.stopImmediatePropagation();
    history.back();
  }
}

function goTo({ key }: NavigationHistoryEntry): void {
  const step = browser?.traverseTo(key);
  // These fail when another step overtakes this one, and that step is heard by itself.
  step?.committed?.catch(() => undefined);
  step?.finished?.catch(() => undefined);
}

// Writing the history takes as long as a tenth of opening a room: what was pressed for comes first.
const keepPlaceSoon = () => void afterFrame(keepPlaceBelow);

window.addEventListener('popstate', hear);
window.addEventListener('click', keepPlaceSoon, { capture: true });
window.addEventListener('keydown', keepPlaceSoon, { capture: true });
