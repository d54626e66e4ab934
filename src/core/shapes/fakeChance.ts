/** For tests in which anything may happen: `SEED=…` makes the same things happen again. */
export function createFakeChance() {
  const seed = Number(process.env['SEED'] ?? Math.floor(Math.random() * 1e9));
  let state = seed;

  /** A whole number below `sides`. */
  function roll(sides: number): number {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed);
    return ((mixed ^ (mixed >>> 14)) >>> 0) % sides;
  }

  return {
    seed,
    roll,
    pick: <T>(list: readonly T[]): T | undefined => list[roll(list.length || 1)],
  };
}
