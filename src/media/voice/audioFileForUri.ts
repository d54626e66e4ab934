const TYPES: Readonly<Record<string, string>> = {
  m4a: 'audio/mp4',
  mp4: 'audio/mp4',
  webm: 'audio/webm',
  wav: 'audio/wav',
};
const EXTENSIONS = new Map([
  ['audio/mp4', 'm4a'],
  ['audio/webm', 'webm'],
]);

/** What a recording is sent as: by its own type, else by its address. */
export function audioFileForUri(uri: string, mimeType = ''): { name: string; type: string } {
  const [plainType = ''] = mimeType.split(';');
  const [path = ''] = uri.split(/[?#]/);
  const named = path.slice(path.lastIndexOf('.') + 1).toLowerCase();
  const extension = EXTENSIONS.get(plainType) ?? (Object.hasOwn(TYPES, named) ? named : 'm4a');
  return { name: `voice-command.${extension}`, type: TYPES[extension]! };
}
