import type { IncomingMessage, ServerResponse } from 'node:http';
import { beginAnew } from './begin.ts';
import { readBody, readJsonFields } from './body.ts';
import type { Cloud } from './cloud.ts';
import { flag, oneOf, record, whole } from './fields.ts';
import type { Fields } from './fields.ts';
import { writeJson } from './json.ts';
import { LANGUAGES } from './language.ts';
import type { Installed } from './records.ts';
import { Refusal, forbidden, invalid, missing } from './replies.ts';
import { endSession } from './sessions.ts';
import { scriptFirmware, sendMadeUpReport, steer } from './steering.ts';

type Control = (cloud: Cloud, fields: Fields, pk: number, query: URLSearchParams) => unknown;

function closeCode(fields: Fields): number {
  const code = whole(fields, 'code', 1000, 4999);
  // The others are reserved: no side may send them.
  const usable = code >= 3000 || (code <= 1014 && code !== 1004 && code !== 1005);
  if (!usable) throw invalid(`${code} is no close code.`);
  return code;
}

const CONTROLS: Readonly<Record<string, Control>> = {
  'POST /reset'(cloud, fields) {
    const extra = 'devices' in fields ? whole(fields, 'devices', 0, 5000) : 0;
    const language = 'language' in fields ? oneOf(LANGUAGES, fields, 'language') : undefined;
    beginAnew(cloud, language, extra);
    cloud.rules.remove();
    cloud.sockets.accept({});
    cloud.sockets.close(1001);
    cloud.journal.clear();
  },
  'POST /rules': (cloud, fields) => ({ id: cloud.rules.add(fields) }),
  'DELETE /rules': (cloud) => cloud.rules.remove(),
  'DELETE /rules/#': (cloud, _fields, id) => cloud.rules.remove(id),
  'PATCH /devices/#': (cloud, fields, pk) => steer(cloud, deviceOf(cloud, pk), fields),
  'POST /devices/#/report': (cloud, fields, pk) =>
    sendMadeUpReport(cloud, deviceOf(cloud, pk), fields),
  'PUT /devices/#/firmware': (cloud, fields, pk) =>
    scriptFirmware(cloud, deviceOf(cloud, pk), fields),
  'POST /sessions/end'(cloud, fields) {
    const user = userIn(fields);
    for (const session of cloud.world.sessions.values()) {
      if (user === undefined || session.user.pk === user) endSession(cloud, session);
    }
  },
  'POST /sockets/close'(cloud, fields) {
    cloud.sockets.close(closeCode(fields), { user: userIn(fields) });
  },
  'POST /sockets/mute': (cloud, fields) => cloud.sockets.mute(userIn(fields)),
  'PUT /sockets/accept'(cloud, fields) {
    cloud.sockets.accept({
      code: 'code' in fields ? closeCode(fields) : undefined,
      refuse: 'refuse' in fields && flag(fields, 'refuse'),
    });
  },
  'POST /sockets/send'(cloud, fields) {
    const { frame } = fields;
    const raw = typeof frame === 'string' ? frame : writeJson(record(frame, 'frame'));
    cloud.sockets.sendRaw(raw, userIn(fields));
  },
  'POST /clock'(cloud, fields) {
    const century = 100 * 366 * 86_400_000;
    cloud.clock.advance(whole(fields, 'advanceMs', 0, century));
  },
  'GET /journal': (cloud, _fields, _pk, query) => cloud.journal.read(Number(query.get('after'))),
};

function userIn(fields: Fields): number | undefined {
  return 'user' in fields ? whole(fields, 'user', 1, Number.MAX_SAFE_INTEGER) : undefined;
}

function deviceOf(cloud: Cloud, pk: number): Installed {
  const device = cloud.world.devices.get(pk);
  if (!device) throw missing(`There is no device ${pk}.`);
  return device;
}

/** Only programs on this machine: a web page would send its origin, or reach it by another name. */
function isLocal({ headers }: IncomingMessage): boolean {
  return (
    headers.origin === undefined && /^(127\.0\.0\.1|localhost)(:\d+)?$/i.test(headers.host ?? '')
  );
}

export async function serveControl(
  cloud: Cloud,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const { status, body } = await answer(cloud, request);
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' });
  response.end(writeJson(body));
}

async function answer(cloud: Cloud, request: IncomingMessage) {
  try {
    if (!isLocal(request)) throw forbidden('Test controls are only for this machine.');
    const url = URL.parse(request.url ?? '', 'http://control');
    const path = (url?.pathname ?? '').replace(/(?<=.)\/$/, '');
    const pk = /\/(\d+)(?=\/|$)/.exec(path);
    const control = CONTROLS[`${request.method} ${path.replace(/\/\d+(?=\/|$)/, '/#')}`];
    if (!control || !url) throw missing('There is no such test control.');
    const fields = readJsonFields(await readBody(request));
    const body = control(cloud, fields, Number(pk?.[1] ?? 0), url.searchParams) ?? {};
    return { status: 200, body };
  } catch (error) {
    if (error instanceof Refusal) return error.answer;
    throw error;
  }
}
