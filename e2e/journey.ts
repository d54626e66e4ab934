import { readFileSync } from 'node:fs';
import { stripTypeScriptTypes } from 'node:module';
import path from 'node:path';
import { test as base, type Page } from '@playwright/test';
import { i18n, type LanguageCode, type Translate } from '../src/i18n/i18n.ts';
import { localeStore } from '../src/i18n/localeStore.ts';
import type { Edition } from '../tools/bundle.ts';
import { startLocalCloud, type LocalCloud } from '../tools/localCloud.ts';
import { createCloudControls, type CloudControls } from './cloudControls.ts';
import { savePictures } from './pictures.ts';

export { expect } from '@playwright/test';

/** What a journey file may choose for itself: `test.use({ edition: 'panel' })`. */
export interface Setting {
  edition: Edition;
}

interface Worker {
  service: LocalCloud;
}

const people = {
  owner: { phone_number: '7700900101', password: 'owner-pass' },
  member: { phone_number: '7700900102', password: 'member-pass' },
};

export interface Tools {
  language: LanguageCode;
  /** The texts of the app in the journey's language, by which it finds things on the screen. */
  text: Translate;
  /** The service behind the app: its devices, its faults and what it received. Fresh for every test. */
  cloud: CloudControls;
  /** Opens the app with someone signed in already. Signing in by hand is a journey of its own. */
  signIn: (who?: keyof typeof people) => Promise<void>;
  /** Puts the screen as it is now on the contact sheets of `npm run pictures`; otherwise does nothing. */
  picture: (name: string) => Promise<void>;
}

export const test = base.extend<Tools, Setting & Worker>({
  edition: ['phone', { scope: 'worker', option: true }],
  service: [
    async ({ edition }, use) => {
      const app = path.resolve('dist', edition);
      const service = await startLocalCloud({ app, port: 0, controls: true });
      await use(service);
      await service.stop();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ service }, use) => use(service.url),
  cloud: [
    async ({ service }, use) => {
      const controls = createCloudControls(service.control ?? '');
      await controls.reset();
      await use(controls);
    },
    { auto: true },
  ],

  language: ['fa', { option: true }],
  text: async ({ language }, use) => {
    localeStore.setLocale(language);
    await use(i18n.t);
  },
  page: async ({ page, language }, use) => {
    if (language !== 'fa') await keepSecrets(page, { language });
    await use(page);
  },
  signIn: async ({ page, service }, use) => {
    await use(async (who = 'owner') => {
      await keepSecrets(page, { authToken: await logIn(service.url, who) });
      await page.goto('/');
    });
  },
  picture: async ({ page, language }, use) => {
    await use((name) => savePictures(page, name, language));
  },
});

async function logIn(url: string, who: keyof typeof people): Promise<string> {
  const response = await fetch(`${url}/backend/main_app/api/user/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      ...people[who],
      country: 1,
      app_id: `journey-${who}`,
      device_name: 'Journey',
      app_version: 5.76,
      platform: 'web',
    }),
  });
  const { token }: { token: string } = await response.json();
  return token;
}

const secureStore = stripTypeScriptTypes(
  readFileSync(new URL('../src/platform/secureStore.web.ts', import.meta.url), 'utf8'),
);

/** Writes into the app's own secure store before the app starts, with the app's own code. */
async function keepSecrets(page: Page, secrets: Record<string, string>): Promise<void> {
  // Any page of the same origin will do; this one starts nothing.
  await page.goto('/health');
  await page.evaluate(
    async ([code, values]) => {
      const store: { writeSecret: (name: string, value: string) => Promise<void> } = await import(
        `data:text/javascript,${encodeURIComponent(code)}`
      );
      for (const [name, value] of Object.entries(values)) {
        await store.writeSecret(name, JSON.stringify(value));
      }
    },
    [secureStore, secrets] as const,
  );
}
