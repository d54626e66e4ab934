/** Milliseconds. */
const LONG_PRESS = 450;
const REPEAT = 220;

/** Steps again and again, from the moment at which a press is no tap any more. Returns the end of it. */
export function repeatWhileHeld(onStep: (heldFor: number) => void): () => void {
  const began = Date.now();
  const repeat = () => {
    timer = setTimeout(repeat, REPEAT);
    onStep(Date.now() - began);
  };
  let timer = setTimeout(repeat, LONG_PRESS);
  return () => clearTimeout(timer);
}
