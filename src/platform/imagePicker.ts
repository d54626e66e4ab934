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

/** One picture of the library in full quality, by default cropped by the user; null when they cancel. */
export async function choosePhoto({ crop = true } = {}): Promise<PhotoAsset | null> {
  const { canceled, assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsEditing: crop,
    quality: 1,
  });
  return canceled ? null : (assets[0] ?? {});
}
