/**
 * Whether something happened at most `lasts` milliseconds ago. By the clock, which goes on while the phone
 * sleeps and the app is closed; but the phone may correct it meanwhile, in either direction.
 */
export const isRecent = (moment: number, lasts: number): boolean =>
  Math.abs(Date.now() - moment) < lasts;
