import {
  AssetField,
  getPermissionsAsync,
  MediaType,
  Query,
  requestPermissionsAsync,
} from 'expo-media-library';

export interface AudioFile {
  id: string;
  filename: string;
  uri: string;
  /** In seconds; 0 when the system does not know it. */
  duration: number;
}

export interface AudioAccess {
  granted: boolean;
  /** Whether the system would still show its question. */
  canAskAgain: boolean;
}

export interface AudioPage {
  files: readonly AudioFile[];
  /** Where the next page begins; null after the last one. */
  next: string | null;
}

/** The sound files of this device. */
export interface AudioFiles {
  getAccess(): Promise<AudioAccess>;
  requestAccess(): Promise<AudioAccess>;
  readPage(size: number, from: string | null): Promise<AudioPage>;
}

/** True in a browser, where an app may not look for files itself: people choose them by hand. */
export const filesAreChosen: boolean = false;

export const audioFiles: AudioFiles = {
  getAccess: () => getPermissionsAsync(false, ['audio']),
  requestAccess: () => requestPermissionsAsync(false, ['audio']),

  async readPage(size, from) {
    const offset = Number(from ?? 0);
    const found = await new Query()
      .eq(AssetField.MEDIA_TYPE, MediaType.AUDIO)
      .orderBy(AssetField.CREATION_TIME)
      .limit(size)
      .offset(offset)
      .exeForMetadata();
    return {
      files: found.map(({ id, filename, duration }) => ({
        // The id is the address under which players open the file.
        id,
        uri: id,
        filename: filename ?? '',
        duration: (duration ?? 0) / 1000,
      })),
      next: found.length === size ? String(offset + size) : null,
    };
  },
};
