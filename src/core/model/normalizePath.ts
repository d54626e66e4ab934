/** The path without its query and outer slashes: what the rules about paths compare. */
export function normalizePath(path: string): string {
  return path.replace(/\?.*$/s, '').replace(/^\/+|\/+$/g, '');
}
