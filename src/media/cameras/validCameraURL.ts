/** The scheme, whoever signs in, the host and its port. */
const ADDRESS = /^([a-z]+):\/\/(?:[^@/?#]+@)?(?:\[[\da-f:.]+\]|[\w.-]+)(?::(\d+))?(?:[/?#].*)?$/i;

const BROKEN_ESCAPE = /%(?![\da-f]{2})/i;

/** Whether a camera's stream can be asked for at this address. Blanks around it are cut off by whoever stores it. */
export function validCameraURL(address: unknown, platform = 'android'): address is string {
  if (typeof address !== 'string' || /[\r\n]/.test(address)) return false;
  const trimmed = address.trim();
  if (/\s/.test(trimmed) || BROKEN_ESCAPE.test(trimmed)) return false;
  const [, scheme = '', port = '1'] = ADDRESS.exec(trimmed) ?? [];
  const schemes = platform === 'android' ? ['http', 'https', 'rtsp'] : ['http', 'https'];
  return schemes.includes(scheme.toLowerCase()) && Number(port) >= 1 && Number(port) <= 65_535;
}
