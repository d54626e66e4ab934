import type { Locator, Page } from '@playwright/test';
import { expect } from './journey.ts';
import { named } from './names.ts';

export { commandsTo, sentTo } from './cloudControls.ts';

export const card = (page: Page, name: string) =>
  page.getByRole('group', { name: named(name), exact: true });

/** The card itself lies before its controls. It says its name and how the device stands. */
export const surface = (page: Page, name: string) => card(page, name).getByRole('button').first();

/** Presses the card beside its controls. */
export const openDetails = (page: Page, name: string) =>
  surface(page, name).click({ position: { x: 180, y: 20 } });

/** Drags the thumb of a slider to a part of its range. The caller lets go of it. */
export async function dragTo(page: Page, slider: Locator, share: number): Promise<void> {
  // Waits until the slider stands still: a dialog that opens carries it along.
  await slider.hover();
  const box = await slider.boundingBox();
  if (!box) throw new Error('The slider is not drawn.');
  const start = await slider.evaluate(shareOf);
  const at = (part: number) => box.x + THUMB / 2 + part * (box.width - THUMB);
  const y = box.y + box.height / 2;
  await page.mouse.move(at(start), y);
  await page.mouse.down();
  await page.mouse.move(at(share), y, { steps: 8 });
}

/** Soon after the first drawing the cards of a list can be dragged: they stand in places of their own then. */
export const untilDraggable = (card: Locator): Promise<void> =>
  expect(card.locator('xpath=ancestor::*[contains(@style, "position: absolute")]')).toHaveCount(1);

const THUMB = 26;

function shareOf(slider: Element): number {
  const value = (name: string) => Number(slider.getAttribute(`aria-value${name}`));
  return (value('now') - value('min')) / (value('max') - value('min'));
}
