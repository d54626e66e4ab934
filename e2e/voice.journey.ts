import type { Page } from '@playwright/test';
import type { PlainTextKey, Translate } from '../src/i18n/i18n.ts';
import { findBarriers } from './accessibility.ts';
import type { CloudControls } from './cloudControls.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { tapAtOnce } from './taps.ts';

test.use({ ownHomes: true });

const COMMAND = 'v1/assistant/command';

const button = (page: Page, text: Translate, label: PlainTextKey = 'home.voice.startRecording') =>
  page.getByRole('button', { name: text(label) });

const wishes = async (cloud: CloudControls) =>
  (await cloud.journal()).entries.filter(({ path }) => path === COMMAND);

async function record(page: Page, text: Translate) {
  await button(page, text).click();
  await expect(page.getByRole('timer')).toBeVisible();
}

/** The card with the answer, once it has that title. */
async function answer(page: Page, title: string) {
  const card = page.getByRole('status').filter({ hasText: title });
  await expect(card).toBeVisible();
  return card;
}

/** The browser's microphone hears test tones. */
test('a spoken wish is understood, carried out, and answered in words and sound', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  const sound = Promise.withResolvers<void>();
  await page.exposeFunction('soundEnded', sound.resolve);
  await page.addInitScript(`
    const play = HTMLMediaElement.prototype.play;
    HTMLMediaElement.prototype.play = function () {
      this.addEventListener('ended', () => soundEnded());
      return play.call(this);
    };
  `);
  await signIn();
  const room = page.getByRole('listitem', { name: new RegExp(named('Living room')) });
  await expect(room).toContainText(/[0۰]\/(14|۱۴)/);
  // The second tap of a double one does not send what nobody has said yet.
  await tapAtOnce(page, button(page, text), 'mouse', [250]);
  await expect(page.getByRole('timer')).toHaveText(/[1۱]/);
  await picture('voice-recording');
  await button(page, text, 'home.voice.stopRecording').click();

  const card = await answer(page, text('home.voice.statusSuccess'));
  await expect(card).toContainText(text('home.voice.transcriptLabel'));
  await expect(room).toContainText(/[1۱]\/(14|۱۴)/);
  await picture('voice-answer');
  await sound.promise;
  await expect(card).not.toContainText(text('home.voice.playbackError'));
  expect(await wishes(cloud)).toMatchObject([
    { body: { family_id: '1', audio: { file: 'voice-command.webm', type: 'audio/webm' } } },
  ]);
  await card.getByRole('button', { name: text('home.voice.dismiss') }).click();
  await expect(card).toHaveCount(0);
});

test('a wish goes on when the person leaves, and its answer follows them', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  const release = await cloud.rule({ path: COMMAND, hold: true });
  await record(page, text);
  await button(page, text, 'home.voice.stopRecording').click();
  await expect(button(page, text, 'home.voice.processing')).toBeVisible();
  await page.getByRole('listitem', { name: new RegExp(named('Living room')) }).click();
  await expect(page.getByRole('heading', { name: named('Living room') })).toBeVisible();
  await release();
  await expect(page.getByRole('log')).toContainText(text('home.voice.statusSuccess'));
  await picture('voice-answer-elsewhere');
  await page.goBack();
  await expect(button(page, text)).toBeEnabled();
});

test('says what went wrong, and can be asked again at once', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await page.clock.install();
  await signIn();
  await button(page, text).waitFor();

  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = () => {
      mediaDevices.getUserMedia = open;
      return Promise.reject(new DOMException('Permission denied', 'NotAllowedError'));
    };
  });
  await button(page, text).click();
  await answer(page, text('home.voice.permissionMessage'));
  await picture('voice-refused');

  await cloud.rule({ path: COMMAND, times: 1, status: 429, body: {} });
  await record(page, text);
  await button(page, text, 'home.voice.stopRecording').click();
  await answer(page, text('home.voice.rateLimitMessage'));

  const release = await cloud.rule({ path: COMMAND, hold: true });
  await record(page, text);
  await button(page, text, 'home.voice.stopRecording').click();
  await expect(button(page, text, 'home.voice.processing')).toBeDisabled();
  await expect.poll(async () => (await wishes(cloud)).length).toBe(2);
  await page.clock.runFor(60_000);
  await answer(page, text('home.voice.timeoutMessage'));
  await release();

  // Nobody says a word, and nobody presses again.
  await cloud.rule({ path: COMMAND, times: 1, status: 200, body: { status: 'ASR_FAILED' } });
  await record(page, text);
  await page.clock.runFor(10_000);
  const card = await answer(page, text('home.voice.statusAsrFailed'));
  await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
  await expect(page.getByRole('heading', { name: text('scenes.sceneScreen') })).toBeVisible();
  await expect(card).toBeVisible();
  expect(await findBarriers(page)).toEqual([]);
});
