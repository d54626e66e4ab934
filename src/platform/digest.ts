import { CryptoDigestAlgorithm, digestStringAsync, getRandomBytesAsync } from 'expo-crypto';

/** The digest in lower-case hexadecimal digits. In a browser it needs https or localhost. */
export const sha256 = (text: string): Promise<string> =>
  digestStringAsync(CryptoDigestAlgorithm.SHA256, text);

/** Random bytes, two hexadecimal digits each. */
export async function randomHex(bytes: number): Promise<string> {
  const random = await getRandomBytesAsync(bytes);
  return Array.from(random, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
