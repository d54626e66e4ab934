import { card } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { cutPower } from './powerCut.ts';
import { people, signIn as signInBehind } from './session.ts';

test('after a power cut the home comes back, and nobody touches the screen', async ({
  page,
  signIn,
  text,
}) => {
  await signIn();
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
  const endCut = await cutPower(page);
  await page.reload();
  const trouble = page.getByRole('alert');
  await expect(trouble).toContainText(text('startup.networkErrorTitle'));
  // Without the service the home is still shown as it was.
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
  await endCut();
  await expect(trouble).toHaveCount(0, { timeout: 15_000 });
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
});

test('a session that can no longer be decrypted leads to the sign-in', async ({ page, signIn }) => {
  await signIn();
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
  await page.evaluate(`new Promise((resolve, reject) => {
    const opening = indexedDB.open('secure-store');
    opening.onsuccess = () => {
      const removal = opening.result.transaction('secrets', 'readwrite');
      removal.objectStore('secrets').delete('#key');
      removal.oncomplete = resolve;
      removal.onabort = reject;
    };
  })`);
  await page.reload();
  // The chosen language went with the session.
  await expect(page.getByRole('button', { name: /^(ورود|Sign in)$/ })).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('blocked storage is not blamed on the connection, and the start goes on without it', async ({
  page,
  text,
}) => {
  await page.addInitScript(`
    window.isBlocked = true;
    const { getItem } = Storage.prototype;
    Storage.prototype.getItem = function (key) {
      if (window.isBlocked) throw new DOMException('Blocked', 'SecurityError');
      return getItem.call(this, key);
    };
  `);
  await page.goto('/');
  await expect(page.getByRole('alert')).toContainText(text('startup.identityErrorTitle'));
  await page.evaluate('window.isBlocked = false');
  await expect(page.getByRole('button', { name: text('auth.signIn') })).toBeVisible({
    timeout: 15_000,
  });
});

test('a tab whose session has ended leaves alone what another tab has stored', async ({
  page,
  signIn,
  service,
  cloud,
  text,
}) => {
  await signIn('owner');
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
  const newer = await page.context().newPage();
  await signInBehind(newer, service.url, 'member');
  await cloud.endSessions(1);
  await expect(page.getByRole('alert')).toContainText(text('auth.session.expired'));
  await newer.goto('/');
  await expect(newer.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
});

test('a screen that cannot be drawn says so and offers a new start', async ({
  page,
  text,
  picture,
}) => {
  await page.addInitScript(`
    window.isBroken = true;
    const { createElement } = Document.prototype;
    Document.prototype.createElement = function (name, options) {
      if (window.isBroken && name === 'input') throw new Error('No fields');
      return createElement.call(this, name, options);
    };
  `);
  await page.goto('/login');
  await expect(page.getByRole('alert')).toContainText(text('startup.screenErrorTitle'));
  await picture('screen-error');
  await page.getByRole('button', { name: text('home.restartApp') }).click();
  // The address is the first one again: the broken screen would only break anew.
  await expect(page.getByRole('button', { name: text('auth.createAccount') })).toBeVisible();
});

test('a device whose card cannot be drawn leaves the others alone, and can be tried again', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await page.addInitScript(`
    window.isBroken = true;
    const { setAttribute } = Element.prototype;
    Element.prototype.setAttribute = function (name, value) {
      if (window.isBroken && name === 'aria-label' && value === 'Floor lamp') throw new Error('No');
      return setAttribute.call(this, name, value);
    };
  `);
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  await expect(card(page, 'Ceiling light')).toBeVisible();
  const failure = page.getByRole('status').filter({ hasText: text('requestState.partTitle') });
  await expect(failure).toContainText('Floor lamp');
  await picture('card-failed');
  await page.evaluate('window.isBroken = false');
  await failure.getByRole('button', { name: text('public.tryAgain') }).click();
  await card(page, 'Floor lamp').getByRole('switch').click();
  await expect(card(page, 'Floor lamp').getByRole('switch')).toBeChecked();
});

test('a sign-in that cannot be stored ends its session at the service', async ({
  page,
  cloud,
  text,
}) => {
  await page.addInitScript(`
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (...entry) {
      if (window.isFull) throw new Error('No space');
      return put.apply(this, entry);
    };
  `);
  await page.goto('/login');
  const { phone_number, password } = people.owner;
  await page.getByRole('textbox', { name: text('form.phoneNumber') }).fill(phone_number);
  await page.getByRole('textbox', { name: text('form.password') }).fill(password);
  await page.evaluate('window.isFull = true');
  await page.getByRole('button', { name: text('auth.signIn') }).click();
  await expect(page.getByRole('alert')).toHaveText(text('auth.session.storageFailed'));
  await expect
    .poll(async () => (await cloud.journal()).entries.map(({ path }) => path))
    .toContain('user/logout');
});
