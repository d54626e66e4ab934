import type { SentFile } from './fields.ts';

const LINE = '\r\n';

/** The parts of a multipart form: texts, and files for parts that name one. Null when damaged. */
export function parseForm(bytes: Buffer, type: string): Record<string, string | SentFile> | null {
  const boundary = /;\s*boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(type);
  if (!boundary) return null;
  const edge = Buffer.from(`--${boundary[1] ?? boundary[2]}`);
  const fields: Record<string, string | SentFile> = Object.create(null);
  let at = bytes.indexOf(edge);
  while (at >= 0) {
    const start = at + edge.length;
    // Two hyphens after the boundary end the form.
    if (bytes.toString('latin1', start, start + 2) === '--') return fields;
    at = bytes.indexOf(Buffer.concat([Buffer.from(LINE), edge]), start);
    if (at < 0 || !readPart(bytes.subarray(start + LINE.length, at), fields)) return null;
    at += LINE.length;
  }
  return null;
}

function readPart(part: Buffer, fields: Record<string, string | SentFile>): boolean {
  const end = part.indexOf(LINE + LINE);
  if (end < 0) return false;
  const headers = part.toString('utf8', 0, end);
  const disposition = /^content-disposition:(.*)$/im.exec(headers)?.[1] ?? '';
  const name = parameter(disposition, 'name');
  if (name === null) return false;
  const content = part.subarray(end + LINE.length * 2);
  const fileName = parameter(disposition, 'filename');
  fields[name] =
    fileName === null
      ? content.toString('utf8')
      : {
          name: fileName,
          type: /^content-type:\s*([^\s;]+)/im.exec(headers)?.[1] ?? '',
          bytes: content,
        };
  return true;
}

function parameter(disposition: string, key: string): string | null {
  const found = new RegExp(`;\\s*${key}=(?:"([^"]*)"|([^;\\s]+))`, 'i').exec(disposition);
  if (!found) return null;
  return (found[1] ?? found[2] ?? '').replace(/%(22|0D|0A)/gi, (escaped) =>
    decodeURIComponent(escaped),
  );
}
