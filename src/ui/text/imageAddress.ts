/** The server's pictures come with plain http addresses; phones load them only over https. */
export function resolveImageAddress(address: unknown, serverBaseUrl: string): string | null {
  // It comes from the service unchecked, and anything but a text would break the whole screen.
  if (typeof address !== 'string' || !address) return null;
  if (!address.startsWith('http://')) return address;
  const secure = address.replace('http://', 'https://');
  const ours = /^https:\/\/[^/]+\/[^/]+\//.exec(serverBaseUrl)?.[0];
  return ours && secure.startsWith(ours) ? secure : address;
}
