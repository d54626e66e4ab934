import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

/** Rejects with "SECURE_STORE_UNREADABLE" when the value is there but its key is lost. */
export const readSecret = (name: string): Promise<string | null> =>
  getItemAsync(name).catch((error: unknown) => {
    const isLost = error instanceof Error && 'code' in error && error.code === 'ERR_DECRYPT';
    throw isLost ? new Error('SECURE_STORE_UNREADABLE', { cause: error }) : error;
  });

/** Names may hold letters, digits, ".", "-" and "_" only. */
export async function writeSecret(name: string, value: string): Promise<void> {
  await setItemAsync(name, value);
  // The keystores of some cheap wall panels lose values without an error.
  if ((await getItemAsync(name)) !== value) throw new Error('SECURE_STORE_LOST_VALUE');
}

export const removeSecret = (name: string): Promise<void> => deleteItemAsync(name);
