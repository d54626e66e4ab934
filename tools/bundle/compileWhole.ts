import type { Artifact } from './scriptList.ts';

/** Bytes above which compiling the whole script would take longer than people save by it. */
const LARGE = 100_000;

/**
 * A browser compiles a function when it is first called, so that the first opening of a screen takes much
 * longer than the second. With this line Chromium compiles the whole script while it is fetched.
 */
export function compileWhole(artifact: Artifact): Artifact {
  const { type, source, metadata } = artifact;
  if (type !== 'js' || !metadata.isAsync || source.length > LARGE) return artifact;
  return { ...artifact, source: `//# allFunctionsCalledOnLoad\n${source}` };
}
