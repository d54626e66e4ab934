import { launchImageLibraryAsync, requestMediaLibraryPermissionsAsync } from 'expo-image-picker';

export interface PhotoAsset {
  uri?: string;
  fileName?: string | null;
  mimeType?: string;
  /** The content itself, where a browser hands it over. */
  file?: Blob;
}

export async function requestPhotoAccess(): Promise<boolean> {
  const { granted } = await requestMediaLibraryPermissionsAsync();
  return granted;
}

/** One picture of the library, cropped by the user and in full quality; null when they cancel. */
export async function choosePhoto(): Promise<PhotoAsset | null> {
  const { canceled, assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsEditing: true,
    quality: 1,
  });
  return canceled ? null : (assets[0] ?? {});
}
