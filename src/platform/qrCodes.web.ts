import { CameraView } from 'expo-camera';
import { decodeQR } from 'qr/decode.js';
import type { PhotoAsset } from './imagePicker';
import type * as native from './qrCodes';

/** Longer sides only cost time: a code that fills a tenth of the picture is still found. */
const LONGEST_SIDE = 1600;
/** Milliseconds between two looks through the camera. */
const PAUSE = 150;

function textOn(picture: ImageBitmap): string | null {
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height));
  const width = Math.max(1, Math.round(picture.width * scale));
  const height = Math.max(1, Math.round(picture.height * scale));
  const canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!canvas) return null;
  canvas.drawImage(picture, 0, 0, width, height);
  try {
    return decodeQR({ width, height, data: canvas.getImageData(0, 0, width, height).data });
  } catch {
    // It throws where there is no code.
    return null;
  }
}

/** Without one, the camera's view would fetch a decoder from a public address. */
class BarcodeDetector {
  async detect(picture: ImageBitmap) {
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
    const text = textOn(picture);
    const boundingBox = { x: 0, y: 0, width: picture.width, height: picture.height };
    return text === null ? [] : [{ format: 'qr_code', rawValue: text, boundingBox }];
  }
}
Object.assign(globalThis, { BarcodeDetector });

export const QrCamera: typeof native.QrCamera = CameraView;

export const readQrCode: typeof native.readQrCode = async ({ uri = '', file }: PhotoAsset) => {
  const picture = await createImageBitmap(file ?? (await (await fetch(uri)).blob()));
  const text = textOn(picture);
  picture.close();
  return text;
};
