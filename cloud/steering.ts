import type { Cloud } from './cloud.ts';
import { ring, seeVisitor } from './devices/doorbell.ts';
import { reconfigure } from './devices/gateway.ts';
import { change, report, viewersOf } from './devices/reports.ts';
import { flag, list, oneOf, record, text, whole } from './fields.ts';
import type { Fields } from './fields.ts';
import type { Channel, Installed, Outcome, Release } from './records.ts';
import { invalid } from './replies.ts';
import { channelView, reportView } from './views.ts';
import { NEWER_RELEASE } from './world.ts';

const SILENCE = [false, 'commands', 'all'] as const;
const LEARNING = ['success', 'timeout'] as const;
const HOUR_MS = 3_600_000;

/** How tests steer one device. Nothing happens when a part of the request is wrong. */
export function steer(cloud: Cloud, device: Installed, fields: Fields) {
  const next = { ...device.conduct };
  if ('silent' in fields) next.silent = oneOf(SILENCE, fields, 'silent');
  if ('replyMs' in fields) next.replyMs = whole(fields, 'replyMs', 0, HOUR_MS);
  if ('outcome' in fields) next.outcome = readOutcome(record(fields.outcome, 'outcome'));
  const changes = 'data' in fields ? readChanges(device, record(fields.data, 'data')) : [];
  const online = 'online' in fields ? flag(fields, 'online') : device.online;

  device.conduct = next;
  if (online !== device.online) {
    device.online = online;
    report(cloud, device, device.channels);
  }
  for (const [channel, patch] of changes) changeByHand(cloud, device, channel, patch);
}

function readOutcome(fields: Fields): Outcome {
  return {
    ...('learn' in fields && { learn: oneOf(LEARNING, fields, 'learn') }),
    ...('missing' in fields && { missing: list(fields, 'missing').map(Number) }),
    ...('write' in fields && { write: list(fields, 'write').map(String) }),
    ...('error' in fields && { error: text(fields, 'error') }),
    ...('stepMs' in fields && { stepMs: whole(fields, 'stepMs', 0, HOUR_MS) }),
  };
}

function channelOf(device: Installed, index: number): Channel {
  const channel = device.channels.find((entry) => entry.index === index);
  if (!channel) throw invalid(`The device has no channel ${index}.`);
  return channel;
}

function readChanges(device: Installed, data: Fields): [Channel, Fields][] {
  return Object.entries(data).map(([index, value]) => {
    const channel = channelOf(device, Number(index));
    const patch = record(value, `data ${index}`);
    // A gateway describes its datapoints itself; every other type has its fixed keys.
    const strange = Object.keys(patch).find((key) => !(key in channel.data));
    if (strange && device.product.uiType !== 30) throw invalid(`The device has no ${strange}.`);
    return [channel, patch];
  });
}

function changeByHand(cloud: Cloud, device: Installed, channel: Channel, patch: Fields) {
  const { uiType } = device.product;
  if (uiType === 30) reconfigure(cloud, device, channel, patch);
  else if (uiType === 29 && 'distance_mm' in patch) seeVisitor(cloud, device, channel, patch);
  else if (uiType === 29 && patch.ringing === true) ring(cloud, device, channel, patch);
  else change(cloud, device, channel, patch);
}

/** A report with these values in place of the stored ones, which stay. */
export function sendMadeUpReport(cloud: Cloud, device: Installed, fields: Fields) {
  const channels = list(fields, 'channels').map((value) => {
    const given = record(value, 'A channel');
    const channel = channelOf(device, whole(given, 'index', 0, 255));
    const by = 'versionBy' in given ? whole(given, 'versionBy', -1e9, 1e9) : 0;
    return {
      ...channelView(channel),
      version: 'version' in given ? given.version : channel.version + BigInt(by),
      ...('data' in given && { data: { ...channel.data, ...record(given.data, 'data') } }),
    };
  });
  const { command, registration } = reportView(device, channels);
  const parts = {
    ...registration,
    ...('permission' in fields && { permission: fields.permission }),
    device: { ...registration.device, ...record(fields.device ?? {}, 'device') },
  };
  cloud.sockets.send(viewersOf(device.zone), { command, registration: parts });
}

/** Writes the course of the next firmware update. */
export function scriptFirmware(cloud: Cloud, device: Installed, fields: Fields) {
  const latest = 'latest' in fields ? readRelease(device, record(fields.latest, 'latest')) : null;
  const steps =
    'steps' in fields
      ? list(fields, 'steps').map((value) => {
          const step = record(value, 'A step');
          return { afterMs: whole(step, 'afterMs', 0, HOUR_MS), state: text(step, 'state') };
        })
      : undefined;
  const install = 'install' in fields ? flag(fields, 'install') : true;
  const required = 'required' in fields ? flag(fields, 'required') : device.needsUpdate;
  device.conduct = { ...device.conduct, firmware: { steps, install } };
  if (latest) device.latest = latest;
  else if (required && device.latest.pk === device.current.pk) device.latest = NEWER_RELEASE;
  if (required === device.needsUpdate) return;
  device.needsUpdate = required;
  report(cloud, device, device.channels);
}

function readRelease(device: Installed, fields: Fields): Release {
  const pk = 'pk' in fields ? whole(fields, 'pk', 1, 1e9) : device.latest.pk + 1;
  return { ...device.latest, ...fields, pk };
}
