import type * as native from './cacheFiles';

/** A browser keeps such files in memory, under addresses of their own. */
export const writeCacheFile: typeof native.writeCacheFile = async (_name, base64, type) => {
  const bytes = Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0));
  return URL.createObjectURL(new Blob([bytes], { type }));
};

export const deleteCacheFile: typeof native.deleteCacheFile = (uri) => {
  if (!uri.startsWith('blob:')) return false;
  URL.revokeObjectURL(uri);
  return true;
};
