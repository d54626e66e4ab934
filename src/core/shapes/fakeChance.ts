/** For tests in which anything may happen: the same seed makes the same things happen. */
export function createFakeChance(seed: number) {
  let state = seed;

  /** A whole number below `sides`. */
  function roll(sides: number): number {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed);
    return ((mixed ^ (mixed >>> 14)) >>> 0) % sides;
  }

  return { roll, pick: <T>(list: readonly T[]): T | undefined => list[roll(list.length || 1)] };
}
