import { readFileSync } from 'node:fs';
import { levelIn, requireHome } from '../access.ts';
import type { Call, Route } from '../api.ts';
import { takeCommand } from '../devices/commands.ts';
import { isFile, text } from '../fields.ts';
import type { Home, Installed, User } from '../records.ts';
import { invalid } from '../replies.ts';

const LIGHTS = [1, 2, 3, 4, 9, 13, 14];
const CHIME = readFileSync(new URL('../media/reply.mp3', import.meta.url), 'base64');

function usableLight(home: Home, user: User): Installed | undefined {
  return home.zones
    .filter((zone) => (levelIn(user, zone) ?? 4) <= 2)
    .flatMap((zone) => zone.devices)
    .find(
      ({ product, online, needsUpdate }) =>
        LIGHTS.includes(product.uiType) && online && !needsUpdate,
    );
}

const SENTENCES = {
  en: {
    wish: 'Switch the light',
    nothing: 'I found no light that I can switch.',
    switched: (light: string, on: boolean) => `${light} is ${on ? 'on' : 'off'}.`,
  },
  fa: {
    wish: 'چراغ را روشن یا خاموش کن',
    nothing: 'چراغی پیدا نکردم که بتوانم روشن یا خاموش کنم.',
    switched: (light: string, on: boolean) => `«${light}» ${on ? 'روشن' : 'خاموش'} شد.`,
  },
};

/** Understands every recording as a wish to switch the first light over. */
function answer({ cloud, user, fields }: Call) {
  const home = requireHome(cloud, user, Number(text(fields, 'family_id', 1)));
  if (!isFile(fields.audio) || fields.audio.bytes.length === 0) {
    throw invalid('The recording is empty.');
  }
  const { wish, nothing, switched } = SENTENCES[cloud.world.language];
  const heard = { transcript: wish, reply_audio_base64: CHIME };
  const light = usableLight(home, user);
  if (!light) return { ...heard, status: 'NO_ACTION', reply_text: nothing };
  const value = light.channels[0]?.data.value === 1 ? 0 : 1;
  takeCommand(cloud, light, 0, { data: { value }, manages: false });
  return { ...heard, status: 'SUCCESS', reply_text: switched(light.name, value === 1) };
}

export const VOICE_ROUTES: readonly Route[] = [
  { method: 'POST', path: 'v1/assistant/command', form: true, answer },
];
