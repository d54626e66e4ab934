import path from 'node:path';
import type { Page } from '@playwright/test';

export const sizes = {
  phone: { width: 390, height: 844 },
  tablet: { width: 1280, height: 800 },
};
export const schemes = ['light', 'dark'] as const;

/** Where `npm run pictures` wants them; without it no picture is taken. */
const folder = process.env.PICTURES;

/** Takes the screen as it stands, light and dark, on a phone and on a tablet. */
export async function savePictures(page: Page, name: string, language: string): Promise<void> {
  if (!folder) return;
  const before = page.viewportSize();
  // A list that fits on the tablet would be back at its top on the phone.
  const places = await page.evaluateHandle(() =>
    [...document.querySelectorAll('*')]
      .filter(({ scrollTop, scrollLeft }) => scrollTop || scrollLeft)
      .map((element) => ({ element, top: element.scrollTop, left: element.scrollLeft })),
  );
  // What just appeared may still be fading in, and nothing on the page says when it is done.
  await page.waitForTimeout(300);
  for (const [size, viewport] of Object.entries(sizes)) {
    await page.setViewportSize(viewport);
    for (const colorScheme of schemes) {
      await page.emulateMedia({ colorScheme });
      await page.evaluate(settle);
      await page.screenshot({
        path: path.join(folder, `${name}.${size}.${language}.${colorScheme}.png`),
        animations: 'disabled',
      });
    }
  }
  await page.emulateMedia({ colorScheme: 'light' });
  if (before) await page.setViewportSize(before);
  await places.evaluate(async (lists) => {
    for (const { element, top, left } of lists) {
      // A long list grows as it is drawn; one that has gone is not waited for.
      for (let frame = 0; frame < 60 && Math.abs(element.scrollTop - top) > 1; frame += 1) {
        Object.assign(element, { scrollTop: top, scrollLeft: left });
        await new Promise((resolve) => requestAnimationFrame(resolve));
      }
    }
  });
}

/** Runs in the page: until the new layout is drawn and its images are there. */
async function settle(): Promise<void> {
  const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  await frame();
  await frame();
  await Promise.allSettled([...document.images].map((image) => image.decode()));
  await frame();
}
