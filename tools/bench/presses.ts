import type { Locator, Page } from '@playwright/test';

/** Milliseconds for which a finger rests on what it presses. */
const TOUCH = 70;

declare global {
  interface Window {
    /** When the frame that is being made now is on the screen, by the page's own clock. */
    frameShown: () => Promise<number>;
    scheduler: { postTask: (task: () => void, options: { priority: 'user-blocking' }) => unknown };
  }
}

/** Runs in the page, before the app. */
export function watchFrames(): void {
  window.frameShown = () =>
    new Promise((resolve) => {
      const shown = () => resolve(performance.now());
      // Before whatever the app does next, which a timer would count in.
      const look = () => window.scheduler.postTask(shown, { priority: 'user-blocking' });
      requestAnimationFrame(look);
    });
}

/** Presses by the mouse alone: `click()` first looks in the page what it hits, and the app has to wait. */
export async function press(page: Page, control: Locator): Promise<void> {
  await control.scrollIntoViewIfNeeded();
  const box = await control.boundingBox();
  if (!box) throw new Error('The control is not drawn.');
  await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2, { delay: TOUCH });
}

/** Milliseconds from the press to the frame that shows something, which an XPath names. */
export async function pressUntilShown(page: Page, control: Locator, what: string): Promise<number> {
  const [time] = await Promise.all([page.evaluate(untilShown, what), press(page, control)]);
  return time;
}

/** Runs in the page. */
function untilShown(what: string): Promise<number> {
  const isShown = () => {
    const found = document.evaluate(what, document, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE);
    return Array.from({ length: found.snapshotLength }, (_, at) => found.snapshotItem(at)).some(
      (node) =>
        node instanceof HTMLElement &&
        node.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
        // A sheet begins below the window.
        node.getBoundingClientRect().top < innerHeight,
    );
  };
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error(`Not shown: ${what}`)), 10_000);
    const follow = ({ timeStamp }: Event) => {
      const look = async () => {
        const shown = window.frameShown();
        // In the same frame: it is what that frame will show.
        requestAnimationFrame(() => {
          if (isShown()) void shown.then((time) => resolve(time - timeStamp));
          else void look();
        });
      };
      void look();
    };
    window.addEventListener('click', follow, { capture: true, once: true });
  });
}
