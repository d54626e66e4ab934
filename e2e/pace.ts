import type { Locator, Page } from '@playwright/test';

/** Milliseconds within which the app takes a press on another control for the second of a double one. */
const DOUBLE = 500;

declare global {
  interface Window {
    letPass?: (milliseconds: number) => void;
  }
}

/**
 * People see what has come under the finger before they press it. A journey would not: so the page is
 * told with each `click()` that a moment has passed. For a real double press there are `dblclick()` and
 * the mouse.
 */
export async function pressAsPeopleDo(page: Page): Promise<void> {
  await page.addInitScript(dateTouches);
  const locators: Pick<Locator, 'click'> = Object.getPrototypeOf(page.locator('html'));
  if (locators.click === click) return;
  pressAtOnce = locators.click;
  locators.click = click;
}

let pressAtOnce: Locator['click'];

async function click(this: Locator, options?: Parameters<Locator['click']>[0]): Promise<void> {
  // A page that is being left fails to answer, and the next one knows of no press.
  await this.page()
    .evaluate((pause) => window.letPass?.(pause), DOUBLE)
    .catch(() => {});
  await pressAtOnce.call(this, options);
}

/** Runs in the page, before the app: dates what finger and mouse do by a clock that can be put forward. */
function dateTouches(): void {
  let ahead = 0;
  window.letPass = (milliseconds) => (ahead += milliseconds);
  const date = (event: Event) =>
    Object.defineProperty(event, 'timeStamp', { value: event.timeStamp + ahead });
  for (const device of ['pointer', 'mouse', 'touch']) {
    for (const type of ['down', 'start', 'move', 'up', 'end']) {
      window.addEventListener(device + type, date, { capture: true });
    }
  }
  window.addEventListener('click', date, { capture: true });
}
