import type { IncomingMessage, ServerResponse } from 'node:http';
import { readBody, readJsonFields } from './body.ts';
import type { Cloud } from './cloud.ts';
import { report, viewersOf, writeAndReport } from './devices/reports.ts';
import { flag, list, record, whole } from './fields.ts';
import type { Fields } from './fields.ts';
import { writeJson } from './json.ts';
import type { Channel, Installed } from './records.ts';
import { Refusal, forbidden, invalid, missing } from './replies.ts';
import { seedWorld } from './seed.ts';
import { endSession } from './sessions.ts';
import { channelView, reportView } from './views.ts';

type Control = (cloud: Cloud, fields: Fields, pk: number, query: URLSearchParams) => unknown;

const CODE = { low: 1000, high: 4999 };

const CONTROLS: Readonly<Record<string, Control>> = {
  'POST /reset'(cloud, fields) {
    const extra = 'devices' in fields ? whole(fields, 'devices', 0, 5000) : 0;
    cloud.clock.reset();
    cloud.world = seedWorld(extra);
    cloud.rules.remove();
    cloud.sockets.accept({});
    cloud.sockets.close(1001);
    cloud.journal.clear();
  },
  'POST /rules': (cloud, fields) => ({ id: cloud.rules.add(fields) }),
  'DELETE /rules': (cloud) => cloud.rules.remove(),
  'DELETE /rules/#': (cloud, _fields, id) => cloud.rules.remove(id),
  'PATCH /devices/#': (cloud, fields, pk) => steer(cloud, deviceOf(cloud, pk), fields),
  'POST /devices/#/report'(cloud, fields, pk) {
    const installed = deviceOf(cloud, pk);
    cloud.sockets.send(viewersOf(installed.zone), madeUpReport(installed, fields));
  },
  'POST /sessions/end'(cloud, fields) {
    const user = userIn(fields);
    for (const session of cloud.world.sessions.values()) {
      if (user === undefined || session.user.pk === user) endSession(cloud, session);
    }
  },
  'POST /sockets/close'(cloud, fields) {
    cloud.sockets.close(whole(fields, 'code', CODE.low, CODE.high), { user: userIn(fields) });
  },
  'PUT /sockets/accept'(cloud, fields) {
    cloud.sockets.accept({
      code: 'code' in fields ? whole(fields, 'code', CODE.low, CODE.high) : undefined,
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

const SILENCE = [false, 'commands', 'all'] as const;

function steer(cloud: Cloud, device: Installed, fields: Fields) {
  const changes = 'data' in fields ? readChanges(device, record(fields.data, 'data')) : [];
  const { conduct } = device;
  if ('silent' in fields) {
    const silent = SILENCE.find((value) => value === fields.silent);
    if (silent === undefined) throw invalid('silent must be false, "commands" or "all".');
    conduct.silent = silent;
  }
  if ('replyMs' in fields) conduct.replyMs = whole(fields, 'replyMs', 0, 3_600_000);
  if ('outcome' in fields) conduct.outcome = record(fields.outcome, 'outcome');
  if ('online' in fields && flag(fields, 'online') !== device.online) {
    device.online = !device.online;
    report(cloud, device, device.channels);
  }
  for (const [channel, patch] of changes) writeAndReport(cloud, device, channel, patch);
}

function channelOf(device: Installed, index: number): Channel {
  const channel = device.channels.find((entry) => entry.index === index);
  if (!channel) throw invalid(`The device has no channel ${index}.`);
  return channel;
}

function readChanges(device: Installed, data: Fields): [Channel, Fields][] {
  return Object.entries(data).map(([index, patch]) => {
    const channel = channelOf(device, Number(index));
    const changes = record(patch, `data ${index}`);
    const strange = Object.keys(changes).find((key) => !(key in channel.data));
    if (strange) throw invalid(`The device reports no ${strange}.`);
    return [channel, changes];
  });
}

function madeUpReport(device: Installed, fields: Fields) {
  const channels = list(fields, 'channels').map((value) => {
    const given = record(value, 'A channel');
    const channel = channelOf(device, whole(given, 'index', 0, 255));
    const by = 'versionBy' in given ? whole(given, 'versionBy', -1e9, 1e9) : 0;
    const version = 'version' in given ? given.version : channel.version + BigInt(by);
    const data =
      'data' in given ? { ...channel.data, ...record(given.data, 'data') } : channel.data;
    return { ...channelView(channel), version, data };
  });
  const frame = reportView(device, channels);
  if ('device' in fields) Object.assign(frame.registration.device, record(fields.device, 'device'));
  if ('permission' in fields) Object.assign(frame.registration, { permission: fields.permission });
  return frame;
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
    return { status: 200, body: control(cloud, fields, Number(pk?.[1] ?? 0), url.searchParams) };
  } catch (error) {
    if (error instanceof Refusal) return error.answer;
    throw error;
  }
}
