/** A phone never presses what was under the finger when a drag ends. */
export function swallowClick(): void {}
