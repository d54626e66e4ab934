import { expect, test } from './journey.ts';
import { cutPower } from './powerCut.ts';

test.use({ edition: 'panel' });

const MEMBER_OF_LAKE_HOUSE = 1001;

test('a wall panel comes back by itself after a power cut', async ({ page, signIn, text }) => {
  await signIn();
  await expect(page.getByRole('button', { name: 'Lake House' })).toBeVisible();
  const endCut = await cutPower(page);
  await page.reload();
  await expect(page.getByRole('alert')).toContainText(text('startup.networkErrorTitle'));
  await endCut();
  await expect(page.getByRole('button', { name: 'Lake House' })).toBeVisible({
    timeout: 15_000,
  });
});

test('a wall panel tells which home was lost during a power cut', async ({
  page,
  signIn,
  elsewhere,
  text,
}) => {
  await signIn('member');
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  // Another page of the same server: the app is off.
  await page.goto('/health');
  await elsewhere('owner', 'DELETE', `member/${MEMBER_OF_LAKE_HOUSE}`);
  await page.goto('/');
  const notice = page.getByRole('dialog', { name: text('home.accessEndedTitle') });
  await expect(notice).toContainText('Lake House');
  await notice.getByRole('button', { name: text('public.accept') }).click();
  await expect(page.getByRole('button', { name: 'Studio' })).toBeVisible();
});

test('a wall panel whose screen cannot be drawn restarts by itself', async ({ page, text }) => {
  await page.clock.install();
  await page.addInitScript(`
    const isFirst = !sessionStorage.getItem('seen');
    sessionStorage.setItem('seen', 'yes');
    const { createElement } = Document.prototype;
    Document.prototype.createElement = function (name, options) {
      if (isFirst && name === 'img') throw new Error('No pictures');
      return createElement.call(this, name, options);
    };
  `);
  await page.goto('/');
  await expect(page.getByRole('alert')).toContainText(text('startup.screenErrorTitle'));
  await page.clock.fastForward(60_000);
  await expect(page.getByRole('button', { name: text('auth.signIn') })).toBeVisible();
});
