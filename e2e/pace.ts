import type { Locator, Page } from '@playwright/test';

/** Milliseconds within which the app takes a press on another control for the second of a double one. */
const DOUBLE = 500;
/** Pixels between the two. */
const NEAR = 24;

declare global {
  interface Window {
    lastPress?: { x: number; y: number; at: number };
  }
}

let pressedAt = 0;

/**
 * People see what has come under the finger before they press it. A journey would not: here `click()`
 * waits as long as it takes a person. For a real double press there are `dblclick()` and the mouse.
 */
export async function pressAsPeopleDo(page: Page): Promise<void> {
  await page.addInitScript(rememberPresses);
  const locators: Pick<Locator, 'click'> = Object.getPrototypeOf(page.locator('html'));
  if (locators.click === click) return;
  pressAtOnce = locators.click;
  locators.click = click;
}

let pressAtOnce: Locator['click'];

async function click(this: Locator, options?: Parameters<Locator['click']>[0]): Promise<void> {
  if (Date.now() - pressedAt < DOUBLE) {
    // Otherwise the press itself would bring the control under the finger.
    await pressAtOnce.call(this, { ...options, trial: true });
    const rest = await this.evaluate(timeToRest, { place: options?.position, DOUBLE, NEAR });
    if (rest > 0) await this.page().waitForTimeout(rest);
  }
  await pressAtOnce.call(this, options);
  pressedAt = Date.now();
}

/** Runs in the page, before the app. */
function rememberPresses(): void {
  const remember = ({ clientX: x, clientY: y, timeStamp: at }: MouseEvent) => {
    window.lastPress = { x, y, at };
  };
  window.addEventListener('pointerup', remember, { capture: true });
}

/** Runs in the page. */
async function timeToRest(
  control: Element,
  { place, DOUBLE, NEAR }: { place?: { x: number; y: number }; DOUBLE: number; NEAR: number },
): Promise<number> {
  if (!window.lastPress) return 0;
  // The place of the press is known only once the control stands still.
  const carriers = document
    .getAnimations()
    .filter(
      ({ effect }) =>
        effect instanceof KeyframeEffect &&
        effect.target?.contains(control) &&
        effect.getComputedTiming().endTime !== Infinity,
    );
  await Promise.allSettled(carriers.map(({ finished }) => finished));
  const { left, top, width, height } = control.getBoundingClientRect();
  const { x, y, at } = window.lastPress;
  const way = Math.hypot(left + (place?.x ?? width / 2) - x, top + (place?.y ?? height / 2) - y);
  return way > NEAR + 1 ? 0 : at + DOUBLE - performance.now();
}
