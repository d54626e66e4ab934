/** Whether the browser would show where the keyboard is. A phone shows it by itself. */
export function isFocusVisible(_target: unknown): boolean {
  return false;
}
