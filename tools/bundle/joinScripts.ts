import { createHash } from 'node:crypto';
import path from 'node:path';
import type { Artifact } from './scriptList.ts';

/** Bytes below which a script is not worth a request of its own. */
const SMALL = 16_000;

const NAMES = /\["[^"\]]+\.js"(?:,"[^"\]]+\.js")*\]/g;

/**
 * Metro makes a script of its own for every group of screens that share something, so that one screen
 * may ask for twenty. The small ones become one.
 */
export function joinScripts(artifacts: Artifact[]): Artifact[] {
  const small = artifacts.filter(
    ({ type, filename, source }) =>
      type === 'js' && filename.includes('/__shared-') && source.length < SMALL,
  );
  const [first] = small;
  if (!first) return artifacts;
  const source = small.map((script) => script.source).join('\n');
  const hash = createHash('md5').update(source).digest('hex');
  const filename = path.posix.join(path.posix.dirname(first.filename), `__shared-${hash}.js`);
  const modulePaths = small.flatMap(({ metadata }) => metadata.modulePaths ?? []);
  const joined = { ...first, filename, source, metadata: { ...first.metadata, modulePaths } };

  const names = new Set(small.map((script) => script.filename));
  const rename = (name: string) =>
    names.has(name.replace(/^\//, '')) ? name.replace(/[^/]+$/, path.basename(filename)) : name;
  const renameAll = (list: string): string =>
    JSON.stringify([...new Set(JSON.parse(list).map(rename))]);
  return [...artifacts.filter((artifact) => !small.includes(artifact)), joined].map((artifact) =>
    artifact.type === 'js'
      ? { ...artifact, source: artifact.source.replaceAll(NAMES, renameAll) }
      : artifact,
  );
}
