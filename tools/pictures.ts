import { globSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { chromium } from '@playwright/test';
import { schemes, sizes } from '../e2e/pictures.ts';
import { findChromium } from './chromium.ts';
import { hand } from './processes.ts';

const SINGLE = '.cache/pictures';
const SHEETS = 'dist/pictures';
const languages = ['fa', 'en'];

/** How wide a screen is drawn on its sheet, and how many screens stand on one. */
const layouts = {
  phone: { width: 190, perSheet: 9, columns: 3 },
  tablet: { width: 460, perSheet: 6, columns: 1 },
};

for (const folder of [SINGLE, SHEETS]) rmSync(folder, { recursive: true, force: true });
mkdirSync(SHEETS, { recursive: true });

process.exitCode = await hand('playwright', ['test', ...process.argv.slice(2)], {
  PICTURES: path.resolve(SINGLE),
  LANGUAGES: languages.join(),
});

const names = [
  ...new Set(globSync(`${SINGLE}/*.png`).map((file) => path.basename(file).split('.')[0] ?? '')),
].sort();

const browser = await chromium.launch({ executablePath: findChromium() });
for (const size of ['phone', 'tablet'] as const) {
  const { perSheet } = layouts[size];
  for (let first = 0; first < names.length; first += perSheet) {
    const file = `${SHEETS}/${size}-${first / perSheet + 1}.png`;
    const page = await browser.newPage();
    await page.setContent(sheet(size, names.slice(first, first + perSheet)));
    await page.locator('main').screenshot({ path: file });
    await page.close();
    console.log(file);
  }
}
await browser.close();

/** Each screen shows its four pictures side by side: Persian and English, each light and dark. */
function sheet(size: keyof typeof sizes, screens: string[]): string {
  const { width, columns } = layouts[size];
  const height = Math.round((width * sizes[size].height) / sizes[size].width);
  const figures = screens.map((name) => {
    const pictures = languages.flatMap((language) =>
      schemes.map((scheme) => picture(`${name}.${size}.${language}.${scheme}`)),
    );
    return `<figure><figcaption>${name}</figcaption>${pictures.join('')}</figure>`;
  });
  return `<style>
    main { display: inline-grid; grid-template-columns: repeat(${columns}, auto); gap: 20px; padding: 20px; background: #9aa4b0; }
    figure { margin: 0; white-space: nowrap; }
    figcaption { font: 600 15px sans-serif; margin-bottom: 6px; }
    img { width: ${width}px; height: ${height}px; margin-inline-end: 6px; border-radius: 6px; }
  </style><main>${figures.join('')}</main>`;
}

function picture(name: string): string {
  const [file] = globSync(`${SINGLE}/${name}.png`);
  return file
    ? `<img src="data:image/png;base64,${readFileSync(file, 'base64')}">`
    : '<img alt="missing">';
}
