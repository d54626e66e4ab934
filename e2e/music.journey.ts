import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { sizes } from './pictures.ts';
import { loseNetwork } from './powerCut.ts';
import { scrollFrom, SETTLED, tapAtOnce } from './taps.ts';

test.use({ edition: 'panel', viewport: sizes.tablet, hasTouch: true });

const RATE = 8000;

/** A quiet sound file of so many seconds. */
function soundFile(name: string, seconds: number) {
  const header = Buffer.alloc(44);
  const length = RATE * seconds;
  header.write('RIFF', 0);
  header.writeUInt32LE(36 + length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(RATE, 24);
  header.writeUInt32LE(RATE, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34);
  header.write('data', 36);
  header.writeUInt32LE(length, 40);
  const buffer = Buffer.concat([header, Buffer.alloc(length, 128)]);
  return { name, mimeType: 'audio/wav', buffer };
}

async function chooseMusic(page: Page, button: string): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: button }).click();
  const files = [soundFile('Track_10.wav', 3), soundFile('track 2.wav', 200)];
  await (await chooser).setFiles([...files, soundFile('باران.wav', 90)]);
}

const track = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) });

test('music is found, searched and played, also from another tab', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('app.music') }).click();
  await picture('music-none');
  await chooseMusic(page, text('music.chooseFiles'));
  await expect(track(page, 'track 2')).toBeVisible();

  await page.getByRole('textbox', { name: text('music.search') }).fill('۱۰ track');
  await expect(track(page, 'track 2')).toBeHidden();
  await page.getByRole('textbox', { name: text('music.search') }).fill('');
  await track(page, 'track 2').click();
  const pause = page.getByRole('button', { name: text('music.pause') });
  await expect(pause).toBeVisible();
  await picture('music-playing');
  const volume = page.getByRole('slider', { name: text('music.musicVolume') });
  const position = page.getByRole('slider', { name: text('music.seek') });
  for (const slider of [volume, position]) await scrollFrom(page, slider, 35);
  await expect(volume).toHaveAttribute('aria-valuenow', '1');
  // A third of the track would be 66 s.
  await expect(position).toHaveAttribute('aria-valuenow', /^\d{1,4}(\.|$)/);
  await loseNetwork(page);
  await expect(pause).toBeVisible();
  await page.getByRole('slider', { name: text('music.seek') }).press('End');
  // The end of a track is followed by the next one.
  await expect(page.getByRole('button', { name: `Track 10`, pressed: true })).toBeVisible();

  await page.getByRole('tab', { name: text('app.home') }).click();
  await pause.click();
  const play = page.getByRole('button', { name: text('music.play'), exact: true });
  await expect(play).toBeVisible();
  await picture('music-small-player');
  await tapAtOnce(page, play, 'mouse', [200]);
  await page.waitForTimeout(SETTLED);
  await expect(pause).toBeVisible();
  await page.getByRole('button', { name: new RegExp(`^${text('music.nowPlaying')}`) }).click();
  await expect(page.getByRole('heading', { name: text('music.title') })).toBeVisible();
});

test('music waits while somebody speaks to the home, and plays on after the answer', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('app.music') }).click();
  await chooseMusic(page, text('music.chooseFiles'));
  await track(page, 'track 2').click();
  const playing = page.getByRole('status').getByText(text('music.playing'), { exact: true });
  await expect(playing).toBeVisible();

  await page.getByRole('button', { name: text('home.voice.startRecording') }).click();
  await expect(page.getByRole('timer')).toBeVisible();
  await expect(page.getByText(text('music.pausedForVoice'))).toBeVisible();
  await picture('music-voice');
  await loseNetwork(page);
  await page.getByRole('button', { name: text('home.voice.stopRecording') }).click();
  await expect(page.getByText(text('home.voice.statusSuccess'))).toBeVisible();
  await expect(playing).toBeVisible();
});

test('a broken track says once what is wrong, and gives way to the next', async ({
  page,
  signIn,
  text,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('app.music') }).click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: text('music.chooseFiles') }).click();
  const broken = { name: 'broken.wav', mimeType: 'audio/wav', buffer: Buffer.from('silence') };
  await (await chooser).setFiles([broken, soundFile('whole.wav', 90)]);
  await track(page, 'broken').click();
  await expect(page.getByText(text('music.playbackError'))).toHaveCount(1);
  await page.getByRole('button', { name: text('music.next') }).click();
  await expect(page.getByRole('button', { name: text('music.pause') })).toBeVisible();
});
