import type * as native from './keyboard';

export const TEXT_FIELDS = 'input:not([type=checkbox], [type=radio], [type=file]), textarea';

/** A browser does not tell, but its keyboard is there for as long as a text field has the focus. */
export const isKeyboardOpen: typeof native.isKeyboardOpen = () =>
  document.activeElement?.matches(TEXT_FIELDS) ?? false;

export const subscribe: typeof native.subscribe = (listener) => {
  const done = new AbortController();
  const { signal } = done;
  // Whether another field takes the focus shows only after the event.
  const tell = () => void setTimeout(() => !signal.aborted && listener(isKeyboardOpen()));
  document.addEventListener('focusin', tell, { signal });
  document.addEventListener('focusout', tell, { signal });
  return () => done.abort();
};
