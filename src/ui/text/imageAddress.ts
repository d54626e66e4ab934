/** The server's pictures come with plain http addresses; phones load them only over https. */
export function resolveImageAddress(address: string, serverBaseUrl: string): string {
  if (!address.startsWith('http://')) return address;
  const secure = address.replace('http://', 'https://');
  const ours = /^https:\/\/[^/]+\/[^/]+\//.exec(serverBaseUrl)?.[0];
  return ours && secure.startsWith(ours) ? secure : address;
}
