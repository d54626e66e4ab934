import { randomUUID } from 'node:crypto';
import type { Cloud } from './cloud.ts';
import { isFile } from './fields.ts';
import { invalid } from './replies.ts';

const FORMATS: readonly { type: string; starts: RegExp }[] = [
  { type: 'image/png', starts: /^\x89PNG/ },
  { type: 'image/jpeg', starts: /^\xff\xd8\xff/ },
  { type: 'image/gif', starts: /^GIF8/ },
  { type: 'image/webp', starts: /^RIFF....WEBP/s },
];

/** Keeps a picture that a user sent, in place of the old one; answers its new address. */
export function keepPicture(cloud: Cloud, value: unknown, old: string | null): string {
  const start = isFile(value) ? value.bytes.toString('latin1', 0, 12) : '';
  const format = FORMATS.find(({ starts }) => starts.test(start));
  if (!isFile(value) || !format) throw invalid('This is not a picture.');
  dropPicture(cloud, old);
  // Pictures are served without a token, so their names cannot be guessed.
  const name = `sent/${randomUUID()}`;
  cloud.world.pictures.set(name, { type: format.type, bytes: value.bytes });
  return `/media/${name}`;
}

export function dropPicture(cloud: Cloud, address: string | null) {
  if (address) cloud.world.pictures.delete(address.replace('/media/', ''));
}
