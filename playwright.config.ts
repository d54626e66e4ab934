import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.ts';
import type { Setting, Tools } from './e2e/journey.ts';
import type { LanguageCode } from './src/i18n/i18n.ts';

/** LANGUAGES=fa, en or fa,en runs every journey in these. Otherwise each has its own language. */
const languages = (['fa', 'en'] satisfies LanguageCode[]).filter((language) =>
  process.env.LANGUAGES?.split(',').includes(language),
);

/** Contact sheets are about looks: they may take their time. */
const patience = process.env.PICTURES ? 4 : 1;

export default defineConfig<Tools, Setting>({
  projects: languages.length
    ? languages.map((language) => ({ name: language, use: { language } }))
    : undefined,
  testDir: 'e2e',
  testMatch: '*.journey.ts',
  outputDir: '.cache/journeys',
  globalSetup: './e2e/buildApps.ts',
  fullyParallel: true,
  // One for each core, which a journey with its browser and cloud keeps busy: more would only slow each
  // other down. Unlike Playwright's own count, this one heeds limits set for containers.
  workers: availableParallelism(),
  forbidOnly: true,
  // The longest take a quarter of it on a machine that has nothing else to do.
  timeout: 60_000 * patience,
  expect: { timeout: 5_000 * patience },
  reporter: [['list'], ['json', { outputFile: '.cache/journeys.json' }]],
  use: {
    actionTimeout: 10_000 * patience,
    viewport: { width: 390, height: 844 },
    locale: 'fa-IR',
    timezoneId: 'Asia/Tehran',
    // A sheet half on its way makes a poor picture.
    contextOptions: { reducedMotion: process.env.PICTURES ? 'reduce' : 'no-preference' },
    screenshot: 'only-on-failure',
    // A trace keeps every drawing of a journey, which costs time in all of them. TRACE=1 records it.
    trace: process.env.TRACE ? 'retain-on-failure' : 'off',
    launchOptions: {
      executablePath: findChromium(),
      args: [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        '--autoplay-policy=no-user-gesture-required',
      ],
    },
  },
});
