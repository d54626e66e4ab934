import { deviceKindOf } from '../src/core/model/deviceKinds.ts';
import { createMockDeviceRegistrations } from '../src/devices/demo/demoHome.ts';
import { card, openDetails } from './deviceCards.ts';
import { expect, test } from './journey.ts';

test.use({ edition: 'demo' });

const CATEGORIES = {
  lights: 'home.filterLights',
  climate: 'home.filterClimate',
  curtains: 'home.filterCurtains',
  outlets: 'home.filterOutlets',
  other: 'home.filterOther',
} as const;

for (const [category, filter] of Object.entries(CATEGORIES)) {
  test(`each device of the demo home shows and opens: ${category}`, async ({
    page,
    signIn,
    text,
    cloud,
    picture,
  }) => {
    // Each of them is opened, and seen on the contact sheets.
    test.slow();
    await signIn();
    await expect(page.getByText(text('home.mockGalleryTitle'))).toBeVisible();
    await page.getByRole('button', { name: new RegExp(`^${text(filter)}`) }).click();
    await picture(`demo-${category}`);
    // High enough for the list to draw all of them.
    await page.setViewportSize({ width: 390, height: 2400 });
    const devices = createMockDeviceRegistrations().filter(
      (device) => deviceKindOf(device).category === category,
    );
    for (const device of devices) {
      await expect(card(page, device.name)).toBeVisible();
      await openDetails(page, device.name);
      const dialog = page.getByRole('dialog', { name: device.name });
      await expect(dialog).toBeVisible();
      await picture(`demo-${category}-${deviceKindOf(device).name}`);
      await page.keyboard.press('Escape');
      await expect(dialog).toHaveCount(0);
    }
    await expect(page.getByText(text('products.notSupported'))).toHaveCount(0);
    const { entries } = await cloud.journal();
    expect(entries.filter(({ kind, status = 0 }) => kind === 'received' || status >= 400)).toEqual(
      [],
    );
  });
}

test('a device of the demo home obeys by itself', async ({ page, signIn, text }) => {
  await signIn();
  await page.getByRole('button', { name: new RegExp(`^${text('home.filterClimate')}`) }).click();
  const fan = page.getByRole('button', { name: text('home.coolerFanLow'), exact: true });
  await fan.click();
  await expect(fan).toHaveAttribute('aria-pressed', 'true');

  await page.getByRole('button', { name: new RegExp(`^${text('home.filterOther')}`) }).click();
  const gateway = createMockDeviceRegistrations().find(
    (device) => deviceKindOf(device).name === 'modbus',
  );
  const name = gateway?.name ?? '';
  await openDetails(page, name);
  const dialog = page.getByRole('dialog', { name });
  const pump = dialog.getByRole('switch');
  await pump.click();
  await expect(dialog.getByText(text('modbusGateway.operation_verified'))).toBeVisible();
  await expect(pump).not.toBeChecked();
});
