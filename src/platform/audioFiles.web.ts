import type * as native from './audioFiles';

export type { AudioAccess, AudioFile, AudioFiles, AudioPage } from './audioFiles';

export const filesAreChosen: typeof native.filesAreChosen = true;

/** A browser shows no library: what was chosen stays until the page is closed. */
let chosen: readonly native.AudioFile[] = [];

const getAccess = async () => ({ granted: chosen.length > 0, canAskAgain: true });

export const audioFiles: native.AudioFiles = {
  getAccess,

  async requestAccess() {
    const files = await chooseFiles();
    chosen = await Promise.all(files.map(describe));
    return getAccess();
  },

  readPage: async (size, from) => {
    const start = Number(from ?? 0);
    const next = start + size;
    return {
      files: chosen.slice(start, next),
      next: next < chosen.length ? String(next) : null,
    };
  },
};

function chooseFiles(): Promise<File[]> {
  const input = document.createElement('input');
  Object.assign(input, { type: 'file', multiple: true, accept: 'audio/*' });
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]));
    input.addEventListener('cancel', () => resolve([]));
    input.click();
  });
}

async function describe(file: File, index: number): Promise<native.AudioFile> {
  const uri = URL.createObjectURL(file);
  return { id: `${index}-${file.name}`, filename: file.name, uri, duration: await lengthOf(uri) };
}

function lengthOf(uri: string): Promise<number> {
  const media = new Audio(uri);
  return new Promise((resolve) => {
    media.addEventListener('loadedmetadata', () => resolve(media.duration));
    media.addEventListener('error', () => resolve(0));
  });
}
