import type { ListedScript } from '../bundle/scriptList.ts';

/** Kilobytes below which a part is counted among the others. */
const WORTH_A_LINE = 5;

/** What every start loads, by package and by folder of the app, the largest first. */
export function firstLoadParts(scripts: readonly ListedScript[]): [part: string, size: number][] {
  const parts = new Map<string, number>();
  for (const { modules } of scripts.filter(({ isFirst }) => isFirst)) {
    for (const [module, bytes] of Object.entries(modules)) {
      const part = partOf(module);
      parts.set(part, (parts.get(part) ?? 0) + bytes / 1024);
    }
  }
  const sorted = [...parts].sort(([, a], [, b]) => b - a);
  const small = sorted.filter(([, size]) => size < WORTH_A_LINE);
  const rest = small.reduce((total, [, size]) => total + size, 0);
  return [...sorted.slice(0, -small.length), [`${small.length} smaller parts`, rest]];
}

function partOf(module: string): string {
  const inPackage = module.split('node_modules/').at(-1);
  if (inPackage === undefined || inPackage === module) {
    return module.split('/').slice(0, 3).join('/');
  }
  return inPackage.split('/', inPackage.startsWith('@') ? 2 : 1).join('/');
}
