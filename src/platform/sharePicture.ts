import { File, Paths } from 'expo-file-system';
import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { isAvailableAsync, shareAsync } from 'expo-sharing';

/** A picture of the service as the text that a drawing can hold in itself. */
export async function pictureAsText(address: string): Promise<string> {
  const source = await File.downloadFileAsync(address, new File(Paths.cache, 'qr-logo-src'), {
    idempotent: true,
  });
  // Whatever the service keeps, the drawing takes PNG.
  const image = await ImageManipulator.manipulate(source.uri).renderAsync();
  const { base64 } = await image.saveAsync({ format: SaveFormat.PNG, base64: true });
  if (!base64) throw new Error('The picture could not be read.');
  return `data:image/png;base64,${base64}`;
}

/** Hands a PNG to another app. Rejects where nothing can take it. */
export async function sharePicture(base64: string, name: string, title: string): Promise<void> {
  if (!(await isAvailableAsync())) throw new Error('Nothing to share with.');
  const file = new File(Paths.cache, name);
  file.create({ overwrite: true });
  await file.write(base64, { encoding: 'base64' });
  await shareAsync(file.uri, { mimeType: 'image/png', dialogTitle: title });
}
