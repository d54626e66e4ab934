import type { Locator, Page } from '@playwright/test';

export type Pointer = 'mouse' | 'touch';

/** Milliseconds after which everything that a touch began shows and was sent. Nothing tells that no more comes. */
export const SETTLED = 300;

/** Milliseconds for which a finger rests on what it presses. */
const TOUCH = 60;

/**
 * Taps where the control stands now, and again there, whatever lies there by then. The browser is told
 * the times, so that a busy machine does not make two single taps of a double one.
 */
export async function tapAtOnce(
  page: Page,
  control: Locator,
  pointer: Pointer,
  gaps: readonly number[] = [],
): Promise<void> {
  await control.click({ trial: true });
  const box = await control.boundingBox();
  if (!box) throw new Error('The control is not drawn.');
  const place = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  const browser = await page.context().newCDPSession(page);
  const touch = (isDown: boolean, timestamp: number) =>
    pointer === 'touch'
      ? browser.send('Input.dispatchTouchEvent', {
          type: isDown ? 'touchStart' : 'touchEnd',
          touchPoints: isDown ? [place] : [],
          timestamp,
        })
      : browser.send('Input.dispatchMouseEvent', {
          type: isDown ? 'mousePressed' : 'mouseReleased',
          ...place,
          button: 'left',
          buttons: isDown ? 1 : 0,
          clickCount: 1,
          timestamp,
        });
  let at = Date.now();
  for (const gap of [0, ...gaps]) {
    await page.waitForTimeout(gap);
    at += gap;
    await touch(true, at / 1000);
    await page.waitForTimeout(TOUCH);
    at += TOUCH;
    await touch(false, at / 1000);
  }
  await browser.detach();
}

/**
 * Scrolls up with a finger that comes down on the left part of a control, and goes so many degrees aside:
 * to the right, away from what a slider shows there.
 */
export async function scrollFrom(
  page: Page,
  control: Locator,
  degrees: number,
  end: 'touchEnd' | 'touchCancel' = 'touchEnd',
): Promise<void> {
  await control.scrollIntoViewIfNeeded();
  const box = await control.boundingBox();
  if (!box) throw new Error('The control is not drawn.');
  const start = { x: box.x + box.width / 3, y: box.y + box.height / 2 };
  const slant = (degrees / 180) * Math.PI;
  const browser = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | typeof end, way?: number) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints:
        way === undefined
          ? []
          : [{ x: start.x + Math.sin(slant) * way, y: start.y - Math.cos(slant) * way }],
    });
  await touch('touchStart', 0);
  for (const way of [6, 12, 18, 40, 80]) await touch('touchMove', way);
  await touch(end);
  await browser.detach();
}
