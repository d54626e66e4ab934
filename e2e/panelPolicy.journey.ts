import type { Page } from '@playwright/test';
import { card, commandsTo } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { sizes } from './pictures.ts';

test.use({ edition: 'panel', viewport: sizes.tablet });

const FLOOR_LAMP = 1;

const home = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a new panel finds its home by itself, and its lamps obey', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await expect(home(page, 'Lake House')).toBeVisible();
  await picture('panel-home');
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = card(page, 'Floor lamp').getByRole('switch');
  await lamp.click();
  await expect(lamp).toBeChecked();
  expect(await commandsTo(cloud, FLOOR_LAMP)).toEqual([[0, { value: 1 }]]);
});
