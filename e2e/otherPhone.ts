import type { Browser, Page } from '@playwright/test';
import { i18n } from '../src/i18n/i18n.ts';
import { pressAsPeopleDo } from './pace.ts';
import { keepSecrets, type Person, signIn } from './session.ts';

/** The app as somebody has it open elsewhere. */
export async function openElsewhere(
  browser: Browser,
  url: string | undefined,
  who: Person,
): Promise<Page> {
  const page = await browser.newPage();
  await pressAsPeopleDo(page);
  if (i18n.locale !== 'fa') await keepSecrets(page, url ?? '', { language: i18n.locale });
  await signIn(page, url ?? '', who);
  await page.goto('/');
  return page;
}
