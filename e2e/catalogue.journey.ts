import { localizeDigits } from '../src/i18n/digits.ts';
import { expect, test } from './journey.ts';

test('the catalogue is searched with the letters and digits of any keyboard', async ({
  page,
  cloud,
  signIn,
  text,
  picture,
}) => {
  const names = ['کلید ۲ پل', 'کلید 12 پل', 'دیمر'];
  await cloud.rule({
    path: 'product/list/*/*',
    status: 200,
    body: [{ name: 'بی‌شناسه' }, ...names.map((name, pk) => ({ pk, name, product_pic: null }))],
  });
  await signIn();
  await page.getByRole('tab', { name: text('app.products'), exact: true }).click();
  await page.getByRole('searchbox').fill('نور');
  await expect(page.getByText(text('products.noResultsTitle'))).toBeVisible();
  await picture('categories-no-match');
  await page.getByRole('button', { name: text('accessibility.clearSearch') }).click();
  await expect(page.getByRole('searchbox')).toBeFocused();
  await picture('categories');
  await page.getByRole('button', { name: 'Lighting' }).click();

  const card = (name: string) =>
    page.getByRole('button', { name: text('accessibility.openProduct', { name }), exact: true });
  await expect(
    page.getByText(text('products.productsCount', { count: localizeDigits(3) })),
  ).toBeVisible();
  // Arabic letters and digits, and the words in another order.
  await page.getByRole('searchbox').fill('٢ كليد');
  await expect(card('کلید ۲ پل')).toBeVisible();
  await expect(card('کلید 12 پل')).toBeVisible();
  await expect(card('دیمر')).toHaveCount(0);
  await page.getByRole('searchbox').fill('۱۲');
  await expect(page.getByText(text('products.productsCountOne'))).toBeVisible();
});

test('a catalogue that could not be read says why, and goes on from there', async ({
  page,
  cloud,
  signIn,
  text,
  picture,
}) => {
  await cloud.rule({ path: 'category/list/*', times: 1, status: 403, body: {} });
  await cloud.rule({ path: 'product/list/*/*', times: 1, status: 200, body: { products: [] } });
  await cloud.rule({
    path: 'product/detail/*',
    times: 1,
    status: 500,
    body: { error: { code: 7 } },
  });
  const tryAgain = page.getByRole('button', { name: text('public.tryAgain'), exact: true });
  await signIn();
  await page.getByRole('tab', { name: text('app.products'), exact: true }).click();
  await expect(page.getByText(text('requestState.permissionMessage'))).toBeVisible();
  await tryAgain.click();
  await page.getByRole('button', { name: 'Lighting' }).click();
  await expect(page.getByText(text('requestState.invalidMessage'))).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Lighting' })).toBeVisible();
  await tryAgain.click();
  await picture('products');
  const findNetwork = await cloud.rule({ path: 'family/deep/*', drop: true });
  await page.getByRole('button', { name: 'Light strip' }).click();
  await expect(page.getByRole('heading', { name: 'Light strip' })).toBeVisible();
  await tryAgain.click();
  await page.getByRole('tab', { name: text('products.tutorials') }).click();
  await expect(page.getByText('Leave the controller where air reaches it.')).toBeInViewport();
  // A home that cannot be read for a moment is still there to get the device.
  await expect(
    page.getByRole('button', { name: text('products.addDevice'), exact: true }),
  ).toBeEnabled();
  await findNetwork();
  await picture('product');

  // Whoever comes by the address finds the same, and the way back.
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Light strip' })).toBeVisible();
  await page.goBack();
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Lighting' })).toBeVisible();
});
