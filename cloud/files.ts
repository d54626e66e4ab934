import { readFile, realpath } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';

export interface ServedFile {
  type: string;
  bytes: Buffer;
}

const TYPES: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** The file at this address below the folder; null when there is none or it lies outside. */
export async function readServedFile(folder: string, path: string): Promise<ServedFile | null> {
  try {
    const root = await realpath(folder);
    // Links are followed first, so that none leads out of the folder.
    const file = await realpath(join(root, decodeURIComponent(path)));
    if (!file.startsWith(root + sep)) return null;
    const type = TYPES[extname(file).toLowerCase()] ?? 'application/octet-stream';
    return { type, bytes: await readFile(file) };
  } catch {
    return null;
  }
}
