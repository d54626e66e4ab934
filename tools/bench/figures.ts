import { globSync, statSync } from 'node:fs';
import { furnish, onFreshPage, type Figure } from './page.ts';
import { bundleForAndroid, bundleForBrowser, scriptsOf } from '../bundle/bundle.ts';
import { coreFigures } from './coreFigures.ts';
import { deviceFigures } from './deviceFigures.ts';
import { firstLoadParts } from './firstLoadParts.ts';
import { gatewayFigures } from './gatewayFigures.ts';
import { knownHomeFigures } from './knownHomeFigures.ts';
import { openingFigure } from './openingFigures.ts';
import { panelFigures } from './panelFigures.ts';
import { pressUntilShown } from './presses.ts';
import { fillHome } from './mixedHome.ts';
import { redrawFigures } from './redrawFigures.ts';
import { slowStartFigures } from './startFigures.ts';

/** Milliseconds that someone looks at the rooms before the first press. */
const LOOK = 1500;

const HOMES: Record<string, 'all' | 'switches' | undefined> = {
  '': undefined,
  ', 500 switches': 'switches',
  ', 500 devices of all kinds': 'all',
};

/** One entry, one row of the table. */
export const figures: Figure[] = [
  {
    name: 'Cold start to the welcome screen',
    unit: 'ms',
    runs: 9,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        const began = performance.now();
        await page.goto(bench.service.url);
        await page.getByRole('button', { name: 'ورود' }).waitFor();
        return performance.now() - began;
      }),
  },
  ...[30, 500].map((devices): Figure => ({
    name: `Cold start to the first room, ${devices} devices`,
    unit: 'ms',
    runs: 9,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        await furnish(bench, page, devices);
        const began = performance.now();
        await page.goto(bench.service.url);
        await page.getByRole('listitem').first().waitFor();
        return performance.now() - began;
      }),
  })),
  ...slowStartFigures,
  ...Object.entries(HOMES).map(([home, fill]): Figure => ({
    name: `Change of tab, from rooms to devices${home}`,
    unit: 'ms',
    runs: 9,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        await furnish(bench, page, fill ? 500 : 30);
        if (fill) await fillHome(page, fill);
        await page.goto(bench.service.url);
        await page.getByRole('listitem').first().waitFor();
        await page.waitForTimeout(LOOK);
        const tab = page.getByRole('tab', { selected: false }).first();
        return pressUntilShown(page, tab, '//*[@role="group"]');
      }),
  })),
  openingFigure,
  ...knownHomeFigures,
  ...deviceFigures,
  ...redrawFigures,
  ...gatewayFigures,
  ...panelFigures,
  {
    name: 'Script of the first load',
    unit: 'KB',
    runs: 1,
    measure: async () => {
      await bundleForBrowser('phone');
      const first = scriptsOf('phone').filter(({ isFirst }) => isFirst);
      return first.reduce((total, { bytes }) => total + bytes, 0) / 1024;
    },
    parts: () => firstLoadParts(scriptsOf('phone')),
  },
  {
    name: 'Phone edition for the browser',
    unit: 'KB',
    runs: 1,
    measure: async () => {
      await bundleForBrowser('phone');
      return sizeOf('dist/phone/_expo/**/*.js');
    },
  },
  {
    name: 'Panel edition for the browser',
    unit: 'KB',
    runs: 1,
    measure: async () => {
      await bundleForBrowser('panel');
      return sizeOf('dist/panel/_expo/**/*.js');
    },
  },
  {
    name: 'Phone edition for Android',
    unit: 'KB',
    runs: 1,
    measure: async () => {
      await bundleForAndroid('phone');
      return sizeOf('.cache/android-phone-bundle/_expo/**/*.hbc');
    },
  },
  ...coreFigures,
];

function sizeOf(pattern: string): number {
  return globSync(pattern).reduce((total, file) => total + statSync(file).size, 0) / 1024;
}
