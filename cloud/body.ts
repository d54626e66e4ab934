import type { IncomingMessage } from 'node:http';
import { parseForm } from './form.ts';
import { readJson } from './json.ts';
import type { Fields } from './fields.ts';
import { record } from './fields.ts';
import { invalid } from './replies.ts';

export const MAX_BYTES = 10 * 1024 * 1024;
/** Enough for everything that is asked without a token. */
export const MAX_ANONYMOUS_BYTES = 64 * 1024;
// Beyond this the sender is cut off instead of being read to the end.
const MAX_DISCARDED = 5 * MAX_BYTES;

/** The whole body. One that is too large is read to its end, so that the sender sees the answer. */
export async function readBody(request: IncomingMessage, most = MAX_BYTES): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length;
    if (size <= most) chunks.push(chunk);
    else chunks.length = 0;
    if (size > MAX_DISCARDED) break;
  }
  if (size > most) throw invalid('This is too large to send.');
  return Buffer.concat(chunks);
}

export function readJsonFields(bytes: Buffer, type = 'application/json'): Fields {
  if (bytes.length === 0) return {};
  if (!/^application\/json\b/i.test(type)) throw invalid('The body must be JSON.');
  return record(parse(bytes), 'The body');
}

function parse(bytes: Buffer): unknown {
  try {
    return readJson(new TextDecoder('utf-8', { fatal: true }).decode(bytes));
  } catch {
    throw invalid('The body is not JSON.');
  }
}

export function readFormFields(bytes: Buffer, type = ''): Fields {
  if (!/^multipart\/form-data\b/i.test(type)) throw invalid('The body must be a form.');
  const fields = parseForm(bytes, type);
  if (!fields) throw invalid('The form is damaged.');
  return fields;
}
