import path from 'node:path';
import { test as base } from '@playwright/test';
import { i18n, type LanguageCode, loadTexts, type Translate } from '../src/i18n/i18n.ts';
import { localeStore } from '../src/i18n/localeStore.ts';
import type { BrowserBuild } from '../tools/bundle/bundle.ts';
import { startLocalCloud, type LocalCloud } from '../tools/localCloud.ts';
import { createCloudControls, type CloudControls } from './cloudControls.ts';
import { speak } from './names.ts';
import { pressAsPeopleDo } from './pace.ts';
import { savePictures } from './pictures.ts';
import { askAs, keepSecrets, signIn, type Person } from './session.ts';

export { expect } from '@playwright/test';

/** What a journey file may choose for itself: `test.use({ edition: 'panel' })`. */
export interface Setting {
  edition: BrowserBuild;
}

interface Worker {
  service: LocalCloud;
}

export interface Tools {
  /** Half of the journeys speak each language, so that neither goes unwatched. Contact sheets want both. */
  language: LanguageCode;
  /**
   * The homes speak the journey's language too, and `named` tells what they call a thing. Without
   * it they are English in both.
   */
  ownHomes: boolean;
  /** The texts of the app in the journey's language, by which it finds things on the screen. */
  text: Translate;
  /** The service behind the app: its devices, its faults and what it received. Fresh for every test. */
  cloud: CloudControls;
  /** Opens the app with someone signed in already. Signing in by hand is a journey of its own. */
  signIn: (who?: Person) => Promise<void>;
  /** A request of someone on another phone: `elsewhere('owner', 'DELETE', 'member/1001')`. */
  elsewhere: (who: Person, method: string, path: string, body?: object) => Promise<unknown>;
  /** Puts the screen as it is now on the contact sheets of `npm run pictures`; otherwise does nothing. */
  picture: (name: string) => Promise<void>;
}

/** Always the same one for a title, so that a journey that failed fails again. */
const languageOf = (title: string): LanguageCode => (title.length % 2 === 0 ? 'fa' : 'en');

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
    async ({ service, language, ownHomes }, use) => {
      const controls = createCloudControls(service.control ?? '');
      const names = ownHomes ? language : 'en';
      speak(names);
      await controls.reset({ language: names });
      await use(controls);
    },
    { auto: true },
  ],

  // Playwright reads from the pattern what a tool needs: here nothing.
  // oxlint-disable-next-line no-empty-pattern
  language: [async ({}, use, { title }) => use(languageOf(title)), { option: true }],
  ownHomes: [false, { option: true }],
  // Also for journeys that never ask for it: digits and names follow the language, too.
  text: [
    async ({ language }, use) => {
      await loadTexts(language);
      localeStore.setLocale(language);
      await use(i18n.t);
    },
    { auto: true },
  ],
  page: async ({ page, service, language }, use) => {
    await pressAsPeopleDo(page);
    if (language !== 'fa') await keepSecrets(page, service.url, { language });
    await use(page);
  },
  signIn: async ({ page, service }, use) => {
    await use(async (who = 'owner') => {
      await signIn(page, service.url, who);
      await page.goto('/');
    });
  },
  elsewhere: async ({ service }, use) => {
    await use((who, method, path, body) => askAs(service.url, who, method, path, body));
  },
  picture: async ({ page, language }, use) => {
    await use((name) => savePictures(page, name, language));
  },
});
