import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';

/** One script of a build for the browser, with the bytes of each module in it. */
export interface ListedScript {
  file: string;
  bytes: number;
  /** Part of every start; the others are fetched when something of them is first needed. */
  isFirst: boolean;
  modules: Record<string, number>;
}

/** What Metro tells of a build, as far as it is read here. */
export interface Artifact {
  type: string;
  filename: string;
  source: string;
  metadata: { isAsync?: boolean; modulePaths?: string[] };
}
interface Graph {
  dependencies: Map<string, { output: readonly { data: { code?: string } }[] }>;
}

/** Writes down which modules each script holds. */
export function listScripts(list: string, artifacts: readonly Artifact[], graph: Graph): void {
  const bytesOf = (module: string) =>
    (graph.dependencies.get(module)?.output ?? []).reduce(
      (total, { data }) => total + Buffer.byteLength(data.code ?? ''),
      0,
    );
  const scripts = artifacts
    .filter(({ type }) => type === 'js')
    .map(({ filename, source, metadata }): ListedScript => ({
      file: filename,
      bytes: Buffer.byteLength(source),
      isFirst: !metadata.isAsync,
      modules: Object.fromEntries(
        (metadata.modulePaths ?? []).map((module) => [path.relative('.', module), bytesOf(module)]),
      ),
    }));
  writeFileSync(list, JSON.stringify(scripts));
}

export const readScriptList = (list: string): ListedScript[] =>
  JSON.parse(readFileSync(list, 'utf8'));
