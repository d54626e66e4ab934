import type * as digest from '../digest';

/** Tests that call `vi.mock` on the digests get these: quick, and as long as the real ones. */
export const sha256: typeof digest.sha256 = async (text) => {
  let mixed = 0x811c9dc5;
  const word = (start: string) => {
    for (const sign of start + text) mixed = Math.imul(mixed ^ sign.charCodeAt(0), 0x01000193);
    return (mixed >>> 0).toString(16).padStart(8, '0');
  };
  return Array.from('abcdefgh', word).join('');
};

export const randomHex: typeof digest.randomHex = async (bytes) =>
  Array.from({ length: 2 * bytes }, () => Math.floor(Math.random() * 16).toString(16)).join('');
