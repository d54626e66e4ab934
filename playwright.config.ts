import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.ts';
import type { Setting } from './e2e/journey.ts';

export default defineConfig<object, Setting>({
  testDir: 'e2e',
  testMatch: '*.journey.ts',
  outputDir: '.cache/journeys',
  globalSetup: './e2e/buildApps.ts',
  fullyParallel: true,
  forbidOnly: true,
  timeout: 30_000,
  expect: { timeout: 5_000 },
  reporter: 'list',
  use: {
    viewport: { width: 390, height: 844 },
    locale: 'fa-IR',
    timezoneId: 'Asia/Tehran',
    screenshot: 'only-on-failure',
    trace: 'retain-on-failure',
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
