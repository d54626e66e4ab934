import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

export const readSecret = (name: string): Promise<string | null> => getItemAsync(name);

/** Names may hold letters, digits, ".", "-" and "_" only. */
export async function writeSecret(name: string, value: string): Promise<void> {
  await setItemAsync(name, value);
  // The keystores of some cheap wall panels lose values without an error.
  if ((await getItemAsync(name)) !== value) throw new Error('SECURE_STORE_LOST_VALUE');
}

export const removeSecret = (name: string): Promise<void> => deleteItemAsync(name);
