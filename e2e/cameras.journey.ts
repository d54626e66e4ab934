import type { Page } from '@playwright/test';
import { panelText } from '../src/i18n/panelText.ts';
import { panelPIN } from '../tools/bundle/bundle.ts';
import { expect, test } from './journey.ts';
import { sizes } from './pictures.ts';
import { loseNetwork } from './powerCut.ts';
import { showTab } from './showTab.ts';
import { settingsRow } from './settingsRow.ts';

test.use({ edition: 'panel', viewport: sizes.tablet });

const CLIP = '/media/camera.mp4';

async function unlock(page: Page) {
  await page.getByRole('tab', { name: panelText('settings') }).click();
  await settingsRow(page, panelText('administration')).click();
  await page.getByRole('textbox', { name: panelText('pin') }).fill(panelPIN);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: panelText('lock') })).toBeVisible();
}

/** How far the picture has run, in seconds. */
const played = (page: Page) =>
  page
    .locator('video')
    .evaluate((video) => (video instanceof HTMLVideoElement ? video.currentTime : 0));

test('the administrator adds a camera, which plays, fails and is tried again', async ({
  page,
  signIn,
  text,
  baseURL,
  picture,
}) => {
  await signIn();
  await unlock(page);
  const cameras = page.getByRole('tab', { name: text('camera.camerasScreen') });
  await cameras.click();
  await expect(page.getByText(panelText('noCameras'))).toBeVisible();
  await page.getByRole('button', { name: text('camera.cameraCreate') }).click();
  await page.getByRole('textbox', { name: text('form.cameraName') }).fill('Front door');
  const address = page.getByRole('textbox', { name: text('form.cameraUrl') });
  await address.fill('front door');
  await expect(page.getByRole('button', { name: text('public.save') })).toBeDisabled();
  await address.fill(`${baseURL}${CLIP}`);
  await loseNetwork(page);
  await page.getByRole('button', { name: text('public.save') }).click();

  const camera = page.getByRole('button', { name: 'Front door', exact: true });
  await camera.click();
  await expect.poll(() => played(page)).toBeGreaterThan(0.2);
  const stream = await page.locator('video').elementHandle();
  await loseNetwork(page);
  expect(await stream?.evaluate((video) => video.isConnected)).toBe(true);
  await expect(page.getByRole('status')).toBeHidden();
  await picture('cameras');
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(CLIP);

  await page.getByRole('tab', { name: text('app.home') }).click();
  await expect(page.locator('video')).toHaveCount(0);
  await page.route(`**${CLIP}`, (route) => route.abort());
  await cameras.click();
  await expect(page.getByText(panelText('cameraError'))).toBeVisible();
  await page.unroute(`**${CLIP}`);
  await page.getByRole('button', { name: text('public.tryAgain') }).click();
  await expect.poll(() => played(page)).toBeGreaterThan(0.2);
});

test('what was typed outlasts a look at another app, and a corrected camera plays at once', async ({
  page,
  signIn,
  text,
  baseURL,
}) => {
  const cameras = page.getByRole('tab', { name: text('camera.camerasScreen') });
  const name = page.getByRole('textbox', { name: text('form.cameraName') });
  const address = page.getByRole('textbox', { name: text('form.cameraUrl') });
  const typed = `${baseURL}/media/gate.mp4`;
  await signIn();
  await unlock(page);
  await cameras.click();
  await page.getByRole('button', { name: text('camera.cameraCreate') }).click();
  await name.fill('Gate');
  await address.fill(typed);
  await showTab(page, 'hidden');
  await showTab(page, 'visible');
  await expect(name).toBeHidden();
  await expect(page.getByRole('button', { name: text('camera.cameraCreate') })).toHaveCount(0);

  await unlock(page);
  await cameras.click();
  await page.getByRole('button', { name: text('camera.cameraCreate') }).click();
  await expect(name).toHaveValue('Gate');
  await expect(address).toHaveValue(typed);
  await page.getByRole('button', { name: text('public.save') }).click();
  await page.getByRole('button', { name: 'Gate', exact: true }).click();
  await expect(page.getByText(panelText('cameraError'))).toBeVisible();
  await page.getByRole('button', { name: `${panelText('cameraEdit')}: Gate` }).click();
  await address.fill(`${baseURL}${CLIP}`);
  await page.getByRole('button', { name: text('public.save') }).click();
  await expect.poll(() => played(page)).toBeGreaterThan(0.2);
});

test('a camera whose address was lost can be deleted', async ({ page, signIn, text }) => {
  const lost = { id: 'door', name: 'Front door', secretRef: 'panel.ORIVAN.1.lost' };
  await page.addInitScript(
    (stored) => localStorage.setItem('panel.ORIVAN.cameras.1', stored),
    JSON.stringify({ version: 1, cameras: [lost] }),
  );
  await signIn();
  await unlock(page);
  await page.getByRole('tab', { name: text('camera.camerasScreen') }).click();
  await page.getByRole('button', { name: `${panelText('cameraEdit')}: Front door` }).click();
  await expect(page.getByRole('textbox', { name: text('form.cameraName') })).toHaveValue(
    'Front door',
  );
  await page.getByRole('button', { name: text('public.delete') }).click();
  await page
    .getByRole('dialog')
    .getByRole('button', { name: text('public.accept') })
    .click();
  await expect(page.getByText(panelText('noCameras'))).toBeVisible();
});
