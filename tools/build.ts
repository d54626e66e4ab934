import path from 'node:path';
import { problemOfPanelPIN } from './bundle/buildSettings.ts';
import { bundleForBrowser, editions } from './bundle/bundle.ts';

// One after the other: the second reuses what the first translated.
for (const edition of editions) {
  console.log(`Building the ${edition} edition …`);
  const problem = edition === 'panel' && problemOfPanelPIN(process.env);
  if (problem) {
    console.error(problem);
    process.exitCode = 1;
    continue;
  }
  const result = await bundleForBrowser(edition, process.env.SERVER_URL);
  if (result.ok) {
    const place = path.relative('.', result.folder);
    console.log(result.built ? `Built ${place}.` : `${place} is up to date.`);
  } else {
    console.error(result.output);
    console.error(`The ${edition} edition could not be built.`);
    process.exitCode = 1;
  }
}
