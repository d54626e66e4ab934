/** Call it before a dialog takes the focus, and the result when it has gone. A phone does this itself. */
export function returnFocus(): () => void {
  return () => {};
}
