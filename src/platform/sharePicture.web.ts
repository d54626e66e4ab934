import type * as native from './sharePicture';

export const pictureAsText: typeof native.pictureAsText = async (address) => {
  const picture = await (await fetch(address)).blob();
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(typeof reader.result === 'string' ? reader.result : '');
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(picture);
  });
};

export const sharePicture: typeof native.sharePicture = async (base64, name, title) => {
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  const files = [new File([bytes], name, { type: 'image/png' })];
  // Not every browser can share files.
  if (!('canShare' in navigator) || !navigator.canShare({ files })) {
    throw new Error('Nothing to share with.');
  }
  await navigator.share({ files, title });
};
