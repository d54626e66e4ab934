import type { Locator, Page } from '@playwright/test';
import { localizeDigits } from '../src/i18n/digits.ts';
import type { Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import type { CloudControls } from './cloudControls.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { editScene, openBuilder } from './sceneSteps.ts';

test.use({ ownHomes: true });

const FIRST_NEW_SCENE = 1000;

/** The row of a trigger or an action, with all that it says. */
const row = (page: Page, ...parts: string[]): Locator =>
  page.getByRole('button', { name: new RegExp(`^${parts.join('.*')}`) });

const namedChannel = (text: Translate, channel: string) =>
  text('sceneBuilder.namedChannelOn', { channel: named(channel) });

async function addTime(page: Page, text: Translate, hour: string, minute: string) {
  await button(page, text('sceneBuilder.addTrigger')).click();
  await page.getByRole('menuitem', { name: text('sceneBuilder.kindTime') }).click();
  await pickTime(page, text, hour, minute);
}

async function pickTime(page: Page, text: Translate, hour: string, minute: string) {
  await page.getByRole('button', { name: new RegExp(`^${text('form.time')}`) }).click();
  await page.getByRole('textbox', { name: text('calendar.hour') }).fill(hour);
  await page.getByRole('textbox', { name: text('calendar.minute') }).fill(minute);
  await button(page, text('public.apply')).click();
}

/** Five past eight in the morning. */
async function addEarlyTime(
  page: Page,
  text: Translate,
  repeat: 'scenes.monthly' | 'scenes.triggerOnce',
) {
  await addTime(page, text, localizeDigits('8'), localizeDigits('05'));
  await button(page, `${text('scenes.trigger')}: ${text('scenes.daily')}`).click();
  await page.getByRole('radio', { name: text(repeat) }).click();
}

async function addLamp(page: Page, text: Translate, state: 'on' | 'off' = 'on') {
  await button(page, text('sceneBuilder.addAction')).click();
  await page.getByRole('menuitem', { name: new RegExp(named('Floor lamp')) }).click();
  await page.getByRole('radio', { name: text(`triggerGuide.opt.${state}`), exact: true }).click();
  await button(page, text('public.accept')).click();
}

/** What the service was told to store since the journey began, as "POST v1/scene/create". */
async function savedScenes(cloud: CloudControls) {
  const { entries } = await cloud.journal();
  return entries
    .filter(({ method, path }) => method !== 'GET' && path?.startsWith('v1/scene/'))
    .map(({ method, path, body }) => ({ request: `${method} ${path}`, body }));
}

test('someone builds a scene from nothing, and reads it back in words', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await openBuilder(page, text);
  const save = button(page, text('sceneBuilder.save'));
  const missing = page.getByRole('status');
  await expect(save).toBeDisabled();
  await expect(missing).toHaveText(text('sceneBuilder.needName'));
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('غروب');
  await expect(missing).toHaveText(text('sceneBuilder.needTrigger'));

  await addTime(page, text, localizeDigits('18'), localizeDigits('30'));
  await picture('scene-time');
  await button(page, text('sceneBuilder.done')).click();
  const time = [text('sceneBuilder.kindTime'), text('sceneBuilder.repeatDaily')];
  await expect(row(page, ...time, localizeDigits('18:30'))).toBeVisible();
  await expect(missing).toHaveText(text('sceneBuilder.needAction'));

  await addLamp(page, text, 'off');
  // One output does one thing: the second choice takes the place of the first.
  await addLamp(page, text);
  await expect(page.getByText(text('sceneBuilder.actionReplaced'))).toBeVisible();
  await expect(row(page, named('Floor lamp'))).toHaveCount(1);
  await picture('scene-builder');
  await save.click();
  await expect(page.getByText(text('sceneBuilder.sceneSaved'), { exact: true })).toBeVisible();
  await expect(save).toBeHidden();

  await editScene(page, text, 'غروب');
  await expect(row(page, ...time, localizeDigits('18:30'))).toBeVisible();
  await expect(row(page, named('Floor lamp'), namedChannel(text, 'Lamp'))).toBeVisible();
});

test('a scene is saved in two steps: only the one that failed is repeated', async ({
  page,
  signIn,
  text,
  cloud,
  picture,
}) => {
  await signIn();
  await openBuilder(page, text);
  await page.getByRole('switch', { name: text('sceneBuilder.activeLabel') }).click();
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('مهمانی');
  await addLamp(page, text);
  // A service that switches a scene off only when it is asked to do just that.
  const body = { pk: FIRST_NEW_SCENE, state: 1 };
  await cloud.rule({ path: 'v1/scene/create', apply: true, status: 200, body });
  await cloud.rule({ path: 'v1/scene/*/toggle', times: 1, status: 500, body: {} });
  await button(page, text('sceneBuilder.save')).click();
  await expect(page.getByText(text('sceneBuilder.activationSaveFailedMessage'))).toBeVisible();
  await expect(button(page, text('sceneBuilder.addAction'))).toBeDisabled();
  await expect(page.getByRole('heading', { name: text('sceneBuilder.editTitle') })).toBeVisible();
  await picture('scene-half-saved');

  await button(page, text('sceneBuilder.retryRemainingSave')).click();
  await expect(page.getByText(text('sceneBuilder.sceneSaved'), { exact: true })).toBeVisible();
  const requests = (await savedScenes(cloud)).map(({ request }) => request);
  expect(requests).toEqual([
    'POST v1/scene/create',
    `POST v1/scene/${FIRST_NEW_SCENE}/toggle`,
    `POST v1/scene/${FIRST_NEW_SCENE}/toggle`,
  ]);
});

test('a monthly scene names the day on which it runs', async ({
  page,
  signIn,
  text,
  cloud,
  picture,
  language,
}) => {
  await page.clock.setFixedTime(new Date('2026-08-22T09:00:00+03:30'));
  await signIn();
  await openBuilder(page, text);
  await addEarlyTime(page, text, 'scenes.monthly');
  await expect(
    page.getByText(
      {
        fa: 'از ۱۴۰۵/۰۵/۳۱، روز ۲۲ هر ماه میلادی ساعت ۰۸:۰۵ اجرا می‌شود.',
        en: 'Runs on the 22nd of every month at 08:05, starting 2026/08/22.',
      }[language],
    ),
  ).toBeVisible();
  await picture('scene-monthly');
  await button(page, text('sceneBuilder.done')).click();
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('اجاره');
  await addLamp(page, text);
  await button(page, text('sceneBuilder.save')).click();
  await expect(page.getByText(text('sceneBuilder.sceneSaved'), { exact: true })).toBeVisible();
  const [created] = await savedScenes(cloud);
  expect(created?.body).toMatchObject({
    active: true,
    moments: [{ time: '2026-08-22T08:05:00+03:30', repeat: 4 }],
  });
});

test('a save counts though its reply got lost, and nobody undoes what another phone saved', async ({
  page,
  signIn,
  elsewhere,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
  const save = button(page, text('sceneBuilder.save'));
  const addTo = async (state: 'on' | 'off') => {
    await editScene(page, text, named('Weekend morning'));
    // A press in the frame in which the page scrolls is taken for a part of that.
    await button(page, text('sceneBuilder.addAction')).scrollIntoViewIfNeeded();
    await page.evaluate(
      () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))),
    );
    await addLamp(page, text, state);
  };
  await addTo('on');
  // The browser repeats a request by itself when its reply got lost.
  const lose = { method: 'PUT', path: 'v1/scene/*/update', apply: true, drop: true };
  const stop = await cloud.rule(lose);
  await save.click();
  await expect(page.getByText(text('sceneBuilder.sceneSaved'))).toBeVisible();
  await stop();

  await addTo('off');
  const { results } = (await elsewhere('owner', 'GET', 'v1/scene/list/1')) as {
    results: { pk: number; actions: { pk: number }[] }[];
  };
  const scene = results.find(({ pk }) => pk === 2)!;
  await elsewhere('owner', 'PUT', 'v1/scene/2/update', {
    name: 'Theirs',
    description: '',
    active: true,
    delete_moments: [],
    delete_conditions: [],
    add_moments: [],
    add_conditions: [],
    delete_actions: scene.actions.map(({ pk }) => pk).slice(0, 1),
    add_actions: [],
  });
  await save.click();
  await expect(page.getByText(text('sceneBuilder.rivalTitle'))).toBeVisible();
  await picture('scene-two-versions');
  const curtain = row(page, named('Lake curtain'));
  await expect(curtain).toBeVisible();
  await button(page, text('sceneBuilder.seeOther')).click();
  await expect(curtain).toHaveCount(0);
  await picture('scene-other-version');
  await button(page, text('sceneBuilder.backToMine')).click();
  await expect(curtain).toBeVisible();
  await button(page, text('sceneBuilder.saveOver')).click();
  await expect(page.getByRole('heading', { name: 'Theirs' })).toBeVisible();
});

test('a moment that has passed is refused, and one that has run stays', async ({
  page,
  signIn,
  text,
  cloud,
  picture,
}) => {
  await page.clock.setFixedTime(new Date('2026-08-22T09:00:00+03:30'));
  await signIn();
  await openBuilder(page, text);
  await addEarlyTime(page, text, 'scenes.triggerOnce');
  const sheet = page.getByRole('dialog');
  await button(sheet, text('sceneBuilder.done')).click();
  await expect(sheet.getByRole('alert')).toHaveText(text('sceneBuilder.momentOver'));
  await picture('scene-moment-over');
  await pickTime(page, text, localizeDigits('9'), localizeDigits('30'));
  await expect(sheet.getByRole('alert')).toBeHidden();
  await button(sheet, text('sceneBuilder.done')).click();
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('نان');
  await addLamp(page, text);
  const save = button(page, text('sceneBuilder.save'));
  await page.clock.setFixedTime(new Date('2026-08-22T10:00:00+03:30'));
  await save.click();
  await expect(page.getByText(text('sceneBuilder.momentOver')).first()).toBeVisible();
  await page.clock.setFixedTime(new Date('2026-08-22T09:20:00+03:30'));
  await save.click();
  await expect(page.getByText(text('sceneBuilder.sceneSaved'), { exact: true })).toBeVisible();

  await page.clock.setFixedTime(new Date('2026-08-23T09:00:00+03:30'));
  await editScene(page, text, 'نان');
  await row(page, text('sceneBuilder.kindTime')).click();
  await button(sheet, text('sceneBuilder.done')).click();
  await expect(sheet).toHaveCount(0);
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('نان تازه');
  await save.click();
  await expect(save).toBeHidden();
  const [created, updated] = await savedScenes(cloud);
  const moments = [{ time: '2026-08-22T09:30:00+03:30', repeat: 1 }];
  expect(created?.body).toMatchObject({ moments });
  expect(updated?.body).toMatchObject({ add_moments: moments });
});

test('what was entered outlives a reload of the home, and leaving asks for it', async ({
  page,
  signIn,
  text,
  cloud,
}) => {
  await signIn();
  await openBuilder(page, text);
  const name = page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') });
  await name.fill('غروب');
  const { last } = await cloud.journal();
  await cloud.closeSockets(1001);
  await expect
    .poll(async () => (await cloud.journal(last)).entries.map(({ path }) => path), {
      timeout: 10_000,
    })
    .toContain('family/deep/1');
  await expect(name).toHaveValue('غروب');

  const question = page.getByRole('dialog', { name: text('confirm.discardTitle') });
  for (const leave of [() => button(page, text('public.back')).click(), () => page.goBack()]) {
    await leave();
    await question.getByRole('button', { name: text('public.keepEditing') }).click();
    await expect(question).toBeHidden();
    await expect(name).toHaveValue('غروب');
  }

  const asked = page.waitForEvent('dialog');
  void page.close({ runBeforeUnload: true });
  const closing = await asked;
  expect(closing.type()).toBe('beforeunload');
  await closing.dismiss();

  await button(page, text('public.back')).click();
  await question.getByRole('button', { name: text('public.discard') }).click();
  await expect(name).toBeHidden();
});

test('a device starts a scene, and the home does it by itself', async ({
  page,
  signIn,
  text,
  cloud,
  picture,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
  await editScene(page, text, 'Cold bedroom');
  await expect(button(page, text('sceneBuilder.addTrigger'))).toBeVisible();
  // A new page knows no scene before its list: that opens in the builder's place.
  await page.reload();
  await expect(page.getByRole('tab', { name: text('scenes.sceneScreen') })).toHaveAttribute(
    'aria-selected',
    'true',
  );
  await editScene(page, text, 'Cold bedroom');
  const trigger = row(page, named('Bedroom heating'), text('triggerGuide.prop.roomTemp'));
  await expect(trigger).toContainText(localizeDigits('17°C'));
  await trigger.click();
  const warmer = text('calendar.increase', { field: text('triggerGuide.prop.roomTemp') });
  await button(page, warmer).click();
  await picture('scene-condition');
  await button(page, text('public.accept')).click();
  await expect(trigger).toContainText(localizeDigits('18°C'));
  await addLamp(page, text);
  await button(page, text('sceneBuilder.save')).click();
  await expect(page.getByText(text('sceneBuilder.sceneSaved'), { exact: true })).toBeVisible();

  await cloud.device(14, { data: { 0: { temp: 17.5 } } });
  await page.getByRole('tab', { name: text('app.home') }).click();
  const room = page.getByRole('listitem', { name: new RegExp(named('Living room')) });
  await expect(room).toContainText(localizeDigits('1/14'));
});
