import { bundleForBrowser, editions } from '../tools/bundle/bundle.ts';

/** Journeys always run against what the sources say now. */
export default async function buildApps() {
  for (const edition of editions) {
    const result = await bundleForBrowser(edition);
    if (!result.ok) throw new Error(`The ${edition} edition could not be built.\n${result.output}`);
  }
}
