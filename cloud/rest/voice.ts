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

/** Understands every recording as a wish to switch the first light over. */
function answer({ cloud, user, fields }: Call) {
  const home = requireHome(cloud, user, Number(text(fields, 'family_id', 1)));
  if (!isFile(fields.audio) || fields.audio.bytes.length === 0) {
    throw invalid('The recording is empty.');
  }
  const light = usableLight(home, user);
  if (!light) {
    return {
      status: 'NO_ACTION',
      transcript: 'Switch the light',
      reply_text: 'I found no light that I can switch.',
      reply_audio_base64: CHIME,
    };
  }
  const value = light.channels[0]?.data.value === 1 ? 0 : 1;
  takeCommand(cloud, light, 0, { data: { value }, manages: false });
  return {
    status: 'SUCCESS',
    transcript: `Switch the ${light.name.toLowerCase()} ${value ? 'on' : 'off'}`,
    reply_text: `${light.name} is ${value ? 'on' : 'off'}.`,
    reply_audio_base64: CHIME,
  };
}

export const VOICE_ROUTES: readonly Route[] = [
  { method: 'POST', path: 'v1/assistant/command', form: true, answer },
];
