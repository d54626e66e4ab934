const MINUTE = 60_000;

/** Milliseconds until the clock shows another minute; a whole one on the minute itself. */
export function screenSaverClockDelay(now = Date.now()): number {
  return MINUTE - (((now % MINUTE) + MINUTE) % MINUTE);
}

/** Calls the listener whenever the clock shows another minute, until the returned function is called. */
export function onEachMinute(listener: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const wait = () => {
    timer = setTimeout(() => {
      wait();
      listener();
    }, screenSaverClockDelay());
  };
  wait();
  return () => clearTimeout(timer);
}
