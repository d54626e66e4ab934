import type { Browser, Page } from '@playwright/test';
import { type Person, signIn } from './session.ts';

/** The app as somebody has it open elsewhere. */
export async function openElsewhere(
  browser: Browser,
  url: string | undefined,
  who: Person,
): Promise<Page> {
  const page = await browser.newPage();
  await signIn(page, url ?? '', who);
  await page.goto('/');
  return page;
}
