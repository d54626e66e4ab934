import { File, Paths } from 'expo-file-system';

/** Writes what a Base64 text holds into the cache folder, and tells the file's address. */
export async function writeCacheFile(
  name: string,
  base64: string,
  _mimeType: string,
): Promise<string> {
  const file = new File(Paths.cache, name);
  try {
    await file.write(base64, { encoding: 'base64' });
    return file.uri;
  } catch (error) {
    deleteCacheFile(file.uri);
    throw error;
  }
}

/** Deletes nothing outside the cache folder. True also when the file is gone already. */
export function deleteCacheFile(uri: string): boolean {
  if (!uri.startsWith(Paths.cache.uri) || uri.includes('/../')) return false;
  try {
    const file = new File(uri);
    if (file.exists) file.delete();
    return true;
  } catch {
    return false;
  }
}
