import { expect, test } from './journey.ts';
import { cutPower } from './powerCut.ts';

test.use({ edition: 'panel' });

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
