import type { PickedFile } from '../../../platform/filePart';
import type { PhotoAsset } from '../../../platform/imagePicker';

export interface PhotoLibrary {
  requestAccess: () => Promise<boolean>;
  choose: () => Promise<PhotoAsset | null>;
}

export type PhotoPick =
  | { outcome: 'picked'; file: PickedFile }
  | { outcome: 'cancelled' | 'refused' | 'failed' }
  /** Whoever asked has gone or was locked meanwhile: nothing may be shown or changed. */
  | { outcome: 'unwanted' };

export async function pickPhoto(
  library: PhotoLibrary,
  isWanted: () => boolean,
): Promise<PhotoPick> {
  const result = await ask(library, isWanted).catch((): PhotoPick => ({ outcome: 'failed' }));
  return isWanted() ? result : { outcome: 'unwanted' };
}

async function ask(library: PhotoLibrary, isWanted: () => boolean): Promise<PhotoPick> {
  const granted = await library.requestAccess();
  if (!isWanted()) return { outcome: 'unwanted' };
  if (!granted) return { outcome: 'refused' };
  const photo = await library.choose();
  if (!photo) return { outcome: 'cancelled' };
  if (!photo.uri) return { outcome: 'failed' };
  return { outcome: 'picked', file: fileOf({ ...photo, uri: photo.uri }) };
}

function fileOf({ uri, fileName, mimeType, file }: PhotoAsset & { uri: string }): PickedFile {
  const extension = uri.slice(uri.lastIndexOf('.') + 1);
  return {
    uri,
    name: fileName || `photo.${extension}`,
    type: mimeType || `image/${extension}`,
    ...(file && { file }),
  };
}
