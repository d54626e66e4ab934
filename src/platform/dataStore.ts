import AsyncStorage from '@react-native-async-storage/async-storage';

export const readEntry = (key: string): Promise<string | null> => AsyncStorage.getItem(key);

export const writeEntry = (key: string, value: string): Promise<void> =>
  AsyncStorage.setItem(key, value);

export const removeEntry = (key: string): Promise<void> => AsyncStorage.removeItem(key);

export const removeEntries = (keys: readonly string[]): Promise<void> =>
  AsyncStorage.multiRemove(keys);

export const listKeys = (): Promise<readonly string[]> => AsyncStorage.getAllKeys();
