import path from 'node:path';
import { test as base } from '@playwright/test';
import type { Edition } from '../tools/bundle.ts';
import { startLocalCloud, type LocalCloud } from '../tools/localCloud.ts';
import { createCloudControls, type CloudControls } from './cloudControls.ts';

export { expect } from '@playwright/test';

/** What a journey file may choose for itself: `test.use({ edition: 'panel' })`. */
export interface Setting {
  edition: Edition;
}

interface Worker {
  service: LocalCloud;
}

interface Tools {
  /** The service behind the app: its devices, its faults and what it received. Fresh for every test. */
  cloud: CloudControls;
}

export const test = base.extend<Tools, Setting & Worker>({
  edition: ['phone', { scope: 'worker', option: true }],
  service: [
    async ({ edition }, use) => {
      const service = await startLocalCloud({
        app: path.resolve('dist', edition),
        port: 0,
        controls: true,
      });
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
});
