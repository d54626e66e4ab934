import { expect, test } from './journey.ts';

test('a device looks around again for networks, and gets none without its password', async ({
  page,
  cloud,
  signIn,
  text,
  picture,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const requests = async (path: string) =>
    (await cloud.journal()).entries.filter(
      (entry) => entry.path === `ap/2/api/registration/${path}`,
    );
  const seeNothing = await cloud.rule({
    path: 'ap/2/api/registration/networks',
    status: 200,
    body: { status: 'ready', networks: [{ ssid: null }] },
  });
  await signIn();
  await page.goto('/ProductSetup?productPK=2&familyPK=1');
  await button(text('products.blinkingAndAccept')).click();
  await button(text('products.noNetworksShort')).click();
  const sheet = page.getByRole('dialog', { name: text('products.nearbyNetworks') });
  await expect(sheet.getByText(text('products.noNetworksFound'))).toBeVisible();
  await picture('setup-no-networks');
  await seeNothing();
  await sheet.getByRole('button', { name: text('products.rescan') }).click();
  await sheet.getByRole('radio', { name: 'Harbour View' }).click();
  await expect(sheet).toHaveCount(0);
  const asked = (await requests('networks')).map(({ query }) => query?.refresh);
  expect(asked.slice(0, 3)).toEqual([undefined, '1', undefined]);

  const password = page.getByRole('textbox', { name: text('form.password'), exact: true });
  await password.press('Enter');
  await expect(page.getByRole('alert')).toHaveText(text('error.required'));
  await picture('setup-wifi-password-missing');
  // The keyboard is Persian; the network's password is not.
  await password.fill('۱۲۳۴۵۶۷۸');
  await expect(password).toHaveValue('12345678');
  await picture('setup-wifi');
  expect(await requests('credentials')).toEqual([]);
});
