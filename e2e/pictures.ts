import path from 'node:path';
import type { Page } from '@playwright/test';

export const sizes = {
  phone: { width: 390, height: 844 },
  tablet: { width: 1280, height: 800 },
};

/** Where `npm run pictures` wants them; without it no picture is taken. */
const folder = process.env.PICTURES;

/** Takes the screen as it stands, light and dark, on a phone and on a tablet. */
export async function savePictures(page: Page, name: string, language: string): Promise<void> {
  if (!folder) return;
  const before = page.viewportSize();
  for (const [size, viewport] of Object.entries(sizes)) {
    await page.setViewportSize(viewport);
    for (const colorScheme of ['light', 'dark'] as const) {
      await page.emulateMedia({ colorScheme });
      await page.screenshot({
        path: path.join(folder, `${name}.${language}.${colorScheme}.${size}.png`),
        animations: 'disabled',
      });
    }
  }
  await page.emulateMedia({ colorScheme: 'light' });
  if (before) await page.setViewportSize(before);
}
