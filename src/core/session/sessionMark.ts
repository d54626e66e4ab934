/** Tells one session's record from another's. 32 bits say nothing of a token. */
export function markOf(token: string): number {
  let mark = 0x811c9dc5;
  for (let at = 0; at < token.length; at += 1) {
    mark = Math.imul(mark ^ token.charCodeAt(at), 0x01000193);
  }
  return mark >>> 0;
}
