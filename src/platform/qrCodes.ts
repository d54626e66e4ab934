import { CameraView, scanFromURLAsync } from 'expo-camera';
import type { PhotoAsset } from './imagePicker';

export const QrCamera = CameraView;

/** The text of the first QR code on a picture, or null. */
export async function readQrCode({ uri = '' }: PhotoAsset): Promise<string | null> {
  const [code] = await scanFromURLAsync(uri, ['qr']);
  return code?.data ?? null;
}
