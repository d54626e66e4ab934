import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { figures } from './bench/figures.ts';
import type { Bench } from './bench/page.ts';
import { bundleForBrowser } from './bundle/bundle.ts';
import { findChromium } from './chromium.ts';
import { startLocalCloud } from './localCloud.ts';
import { fail } from './processes.ts';

/** Medians of the commit that last recorded some: `npm run bench -- --record`. */
const RECORD = 'tools/bench/recorded.json';
const recorded: Record<string, number> = existsSync(RECORD)
  ? JSON.parse(readFileSync(RECORD, 'utf8'))
  : {};

console.log('Building …');
const app = await bundleForBrowser('phone');
if (!app.ok) fail(`${app.output}\nThe app could not be built.`);
const service = await startLocalCloud({ app: app.folder, port: 0, controls: true });
const browser = await chromium.launch({ executablePath: findChromium() });
const bench: Bench = { browser, service };

/** `npm run bench -- Redrawn` measures the rows with that word alone. */
const word = process.argv.slice(2).find((argument) => !argument.startsWith('--')) ?? '';
const medians: Record<string, number> = {};
const rows: string[][] = [['', 'median', 'spread', 'recorded', 'change']];
for (const { name, unit, runs, measure } of figures.filter((row) => row.name.includes(word))) {
  console.log(`${name} …`);
  try {
    const values: number[] = [];
    for (let run = 0; run < runs; run += 1) values.push(await measure(bench));
    values.sort((a, b) => a - b);
    const median = Math.round(values[Math.floor(runs / 2)] ?? 0);
    medians[name] = median;
    const spread = runs > 1 ? `${Math.round(values[0]!)}–${Math.round(values.at(-1)!)}` : '';
    const before = recorded[name];
    const change = before ? `${Math.round((median / before - 1) * 100)} %` : '';
    rows.push([name, `${median} ${unit}`, spread, before ? `${before} ${unit}` : '', change]);
  } catch (error) {
    rows.push([name, 'not measured', String(error).split('\n')[0] ?? '', '', '']);
  }
}
await browser.close();
await service.stop();

const widths = rows[0]!.map((_, column) => Math.max(...rows.map((row) => row[column]!.length)));
console.log();
for (const row of rows) {
  console.log(
    row
      .map((cell, column) => cell.padEnd(widths[column]!))
      .join('  ')
      .trimEnd(),
  );
}
for (const { name, unit, parts } of figures) {
  if (!parts || !(name in medians)) continue;
  console.log(`\n${name}, ${unit}:`);
  for (const [part, value] of parts()) console.log(`${value.toFixed(0).padStart(6)}  ${part}`);
}
if (process.argv.includes('--record')) {
  writeFileSync(RECORD, `${JSON.stringify({ ...recorded, ...medians }, null, 2)}\n`);
  console.log(`\nRecorded in ${RECORD}: commit it.`);
}
