const CREDENTIALS = /^(https?:\/\/)([^@/?#]+)@/i;

/**
 * What the player is to open. Over http it sends a user name and password only as a header; an RTSP
 * camera gets them from the address.
 */
export function cameraSource(address: string) {
  const [, scheme, credentials] = CREDENTIALS.exec(address) ?? [];
  if (!scheme || !credentials) return { uri: address, useCaching: false };
  const login = credentials.includes(':') ? credentials : `${credentials}:`;
  return {
    uri: address.replace(CREDENTIALS, scheme),
    useCaching: false,
    headers: { Authorization: `Basic ${btoa(bytesOf(login))}` },
  };
}

/** The escaped text with one character for each of its bytes. */
function bytesOf(escaped: string): string {
  return escaped
    .replace(/[^ -~]+/g, encodeURIComponent)
    .replace(/%([\da-f]{2})/gi, (_, byte: string) => String.fromCharCode(parseInt(byte, 16)));
}
