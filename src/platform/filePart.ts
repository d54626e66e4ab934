import { File } from 'expo-file-system';

/** A file that the user picked or recorded. */
export interface PickedFile {
  uri: string;
  name: string;
  type: string;
  /** The content itself, where a browser hands it over. */
  file?: Blob;
}

/** Adds a file to a multipart body. Expo's fetch reads `bytes()` and rejects React Native's { uri, name, type }. */
export async function appendFile(form: FormData, field: string, picked: PickedFile): Promise<void> {
  const file = new File(picked.uri);
  const part: Blob & { name: string } = {
    name: picked.name,
    type: picked.type,
    size: file.size,
    bytes: () => file.bytes(),
    arrayBuffer: () => file.arrayBuffer(),
    text: () => file.text(),
    stream: () => file.stream(),
    slice: (...range) => file.slice(...range),
  };
  form.append(field, part);
}
