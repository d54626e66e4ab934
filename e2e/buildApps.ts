import { browserBuilds, bundleForBrowser } from '../tools/bundle/bundle.ts';

/** Journeys always run against what the sources say now. `EDITION=phone` builds that one alone. */
export default async function buildApps() {
  const wanted = browserBuilds.filter((edition) => edition === (process.env.EDITION ?? edition));
  for (const edition of wanted) {
    const result = await bundleForBrowser(edition);
    if (!result.ok) throw new Error(`The ${edition} edition could not be built.\n${result.output}`);
  }
}
