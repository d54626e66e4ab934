import type { Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import { card } from './deviceCards.ts';
import { expect } from './journey.ts';

/** Goes to a new scene. */
export async function openBuilder(page: Page, text: Translate): Promise<void> {
  await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
  await button(page, text('scenes.sceneCreate')).click();
  await expect(button(page, text('sceneBuilder.addTrigger'))).toBeEnabled();
}

/** Opens a scene from the list, where a new one stands at the end. */
export async function editScene(page: Page, text: Translate, name: string): Promise<void> {
  const menu = button(card(page, name), text('scenes.itemMenuTitle'));
  await page.mouse.move(195, 400);
  await expect(async () => {
    if ((await menu.count()) === 0) await page.mouse.wheel(0, 600);
    await expect(menu).toBeAttached({ timeout: 100 });
  }).toPass();
  await menu.click();
  await page.getByRole('menuitem', { name: text('scenes.itemMenuEdit') }).click();
}
