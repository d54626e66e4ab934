import type { Locator } from '@playwright/test';
import { localizeDigits } from '../src/i18n/digits.ts';
import { findBarriers } from './accessibility.ts';
import { commandsTo, openDetails } from './deviceCards.ts';
import { moveToWorkshop, openDevice } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { pass } from './passTime.ts';

test.use({ ownHomes: true });

// Devices of the seeded workshop, by their registration's key.
const SHUTTERS = 28;
const DOORBELL = 29;

test.describe('the curtain group', () => {
  let dialog: Locator;
  let curtain: (number: number) => Locator;
  let command: (name: 'up' | 'stop' | 'down') => Locator;

  test.beforeEach(async ({ page, signIn, text }) => {
    await page.clock.install();
    await signIn();
    await moveToWorkshop(page);
    dialog = await openDevice(page, text, 'Shop shutters');
    curtain = (number) =>
      dialog.getByRole('button', {
        name: new RegExp(
          `^${text('soravel.curtain', { number: localizeDigits(number) })}(?![0-9۰-۹])`,
        ),
      });
    command = (name) =>
      dialog.getByRole('button', { name: new RegExp(`^${text(`soravel.${name}`)}`) });
  });

  test('moves a curtain, and learns from the remote of another', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    // Nothing ends before the test says so.
    await cloud.device(SHUTTERS, { outcome: { stepMs: 60_000 } });
    await command('up').click();
    await expect(dialog.getByText(text('soravel.status_sending'))).toBeVisible();
    // The group moves one curtain at a time: it takes the stop only once it is free.
    await command('stop').click();
    const asked = (...ways: string[]) =>
      expect
        .poll(() => commandsTo(cloud, SHUTTERS))
        .toEqual(ways.map((way) => [0, { action: 'send', curtain: 1, command: way }]));
    await asked('up', 'stop');
    await cloud.advance(60_000);
    await asked('up', 'stop', 'stop');
    await cloud.advance(60_000);
    await expect(dialog.getByText(text('soravel.status_success'))).toBeVisible();
    const stopped = `${text('soravel.curtain', { number: localizeDigits(1) })} · ${text('soravel.stop')}`;
    await expect(dialog.getByText(stopped)).toBeVisible();
    await dialog
      .getByRole('button', { name: text('public.close') })
      .first()
      .click();

    await dialog.getByRole('radio', { name: text('soravel.pairingManagement') }).click();
    await picture('curtains-learned');
    await curtain(20).click();
    await picture('curtains-management');
    await dialog
      .getByRole('button', { name: text('soravel.learn'), exact: true })
      .first()
      .click();
    await expect(dialog.getByText(text('soravel.status_learning'))).toBeVisible();
    await picture('curtains-learning');
    await cloud.advance(60_000);
    await expect(dialog.getByText(text('soravel.status_success'))).toBeVisible();
    await expect(curtain(20)).toContainText(text('soravel.badge_partial'));
    expect(await findBarriers(page)).toEqual([]);
  });

  test('moves all curtains after a question, and names those that it missed', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    await cloud.device(SHUTTERS, { outcome: { missing: [3, 7], stepMs: 15_000 } });
    await dialog.getByRole('button', { name: new RegExp(text('soravel.allCurtains')) }).click();
    await picture('curtains-all');
    await command('up').click();
    const question = page.getByRole('dialog', { name: text('soravel.confirmGroupTitle') });
    await question.getByRole('button', { name: text('public.cancel') }).click();
    await expect(question).toHaveCount(0);
    await expect(dialog.getByText(text('soravel.status_pending'))).toHaveCount(0);
    await command('up').click();
    await question.getByRole('button', { name: text('public.accept') }).click();
    await cloud.advance(15_000);
    const progress = { loop: 1, loops: 3, processed: 16, total: 32 };
    const digits = Object.entries(progress).map(([key, count]) => [key, localizeDigits(count)]);
    await expect(
      dialog.getByText(text('soravel.groupProgress', Object.fromEntries(digits))),
    ).toBeVisible();
    await expect(curtain(1)).toBeDisabled();
    await picture('curtains-sweep');
    await cloud.advance(120_000);
    const missed = [3, 7]
      .map((number) => localizeDigits(number))
      .join(text('soravel.numberSeparator'));
    await expect(
      dialog.getByText(text('soravel.missingCurtains', { curtains: missed })),
    ).toBeVisible();
    await picture('curtains-missed');
  });

  test('stops all curtains at once, whoever moves them', async ({ cloud, text }) => {
    await cloud.device(SHUTTERS, { outcome: { stepMs: 60_000 } });
    const withoutStop = curtain(20);
    await withoutStop.click();
    await expect(command('stop')).toBeDisabled();
    const sweep = { action: 'send', status: 'sending', curtain: 33, command: 'up' };
    await cloud.report(SHUTTERS, { channels: [{ index: 0, versionBy: 1, data: sweep }] });
    await expect(dialog.getByText(text('soravel.status_sending'))).toBeVisible();
    await expect(withoutStop).toBeDisabled();
    await expect(command('down')).toBeDisabled();
    await command('stop').click();
    await expect(
      dialog.getByText(`${text('soravel.allCurtains')} · ${text('soravel.stop')}`),
    ).toBeVisible();
  });

  test('says that it stays silent, and waits for its state', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    await cloud.device(SHUTTERS, { silent: 'commands' });
    await command('up').click();
    await expect(dialog.getByText(text('soravel.status_pending'))).toBeVisible();
    await pass(page, 12);
    await expect(dialog.getByText(text('soravel.status_client_timeout'))).toBeVisible();

    await page.keyboard.press('Escape');
    await expect(dialog).toHaveCount(0);
    await cloud.device(SHUTTERS, { silent: 'all' });
    await openDetails(page, 'Shop shutters');
    await expect(dialog.getByText(text('soravel.syncRequired'))).toBeVisible();
    await picture('curtains-silent');
    await cloud.device(SHUTTERS, { silent: false });
    await dialog.getByRole('button', { name: text('soravel.syncNow') }).click();
    await expect(command('up')).toBeEnabled();
  });
});

test.describe('the doorbell', () => {
  let dialog: Locator;
  let distance: (key: 'trigger' | 'welcome') => Locator;

  test.beforeEach(async ({ page, signIn, text }) => {
    await page.clock.install();
    await signIn();
    await moveToWorkshop(page);
    dialog = await openDevice(page, text, 'Front door');
    distance = (key) => dialog.getByRole('textbox', { name: text(`doorbell.${key}_distance_mm`) });
  });

  test('shows who stands at the door, and rings', async ({ cloud, text, picture }) => {
    const reading = (value: string) => dialog.getByText(value, { exact: true });
    await expect(reading(text('doorbell.mode_free'))).toBeVisible();
    await cloud.device(DOORBELL, { data: { 0: { distance_mm: 80 } } });
    await expect(reading(text('doorbell.ringingActive'))).toBeVisible();
    await expect(reading(text('doorbell.mode_trigger'))).toBeVisible();
    await picture('doorbell-rings');
    await cloud.advance(3000);
    await expect(reading(text('doorbell.ringingIdle'))).toBeVisible();
  });

  test('takes distances that lie far enough apart, typed in Persian digits', async ({
    page,
    text,
    picture,
  }) => {
    await dialog.getByRole('radio', { name: text('doorbell.configurationTab') }).click();
    const save = dialog.getByRole('button', { name: text('public.save') });
    await expect(save).toBeDisabled();
    await distance('trigger').fill(localizeDigits(100));
    await distance('welcome').fill(localizeDigits(119));
    await expect(dialog.getByText(text('doorbell.validation_threshold_gap'))).toBeVisible();
    await expect(save).toBeDisabled();
    await picture('doorbell-configuration');
    await distance('welcome').fill(localizeDigits(120));
    await save.click();
    await expect(dialog.getByText(text('doorbell.result_success'))).toBeVisible();
    await expect(save).toBeDisabled();
    await expect(distance('welcome')).toHaveValue(localizeDigits(120));
    expect(await findBarriers(page)).toEqual([]);
  });

  test('keeps what was not saved, and takes back what the device refused', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    const configuration = dialog.getByRole('radio', { name: text('doorbell.configurationTab') });
    await configuration.click();
    const save = dialog.getByRole('button', { name: text('public.save') });
    await cloud.device(DOORBELL, { silent: 'commands' });
    await distance('trigger').fill('200');
    await save.click();
    await expect(dialog.getByText(text('home.commandPending'))).toBeVisible();
    await pass(page, 12);
    await expect(dialog.getByText(text('doorbell.result_timeout'))).toBeVisible();
    await picture('doorbell-silent');
    await page.keyboard.press('Escape');
    await expect(dialog).toHaveCount(0);
    await openDetails(page, 'Front door');
    await configuration.click();
    await expect(distance('trigger')).toHaveValue('200');

    await save.click();
    // Somebody else changes another field, which refuses nothing.
    await cloud.device(DOORBELL, { data: { 0: { free_brightness: 33 } } });
    await expect(dialog.getByRole('slider').first()).toHaveAttribute('aria-valuenow', '33');
    await expect(dialog.getByText(text('home.commandPending'))).toBeVisible();
    await cloud.device(DOORBELL, { data: { 0: { trigger_distance_mm: 300 } } });
    await expect(dialog.getByText(text('doorbell.result_rejected'))).toBeVisible();
    await expect(distance('trigger')).toHaveValue(localizeDigits(300));
  });
});
