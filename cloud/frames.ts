import type { Cloud } from './cloud.ts';
import { takeCommand } from './devices/commands.ts';
import { asRecord } from './json.ts';
import type { Installed, Level, User } from './records.ts';
import type { Connection } from './sockets.ts';
import { channelView, reportView } from './views.ts';
import { levelIn } from './world.ts';

type Frame = Readonly<Record<string, unknown>>;

/** Answers why the frame had no effect, if it had none. */
type Handler = (cloud: Cloud, from: Connection, frame: Frame) => string | void;

const HANDLERS: Readonly<Record<string, Handler>> = {
  get_state(cloud, from, frame) {
    const device = deviceFor(cloud, from.session.user, frame, 3);
    if (typeof device === 'string') return device;
    if (device.conduct.silent === 'all') return 'silent';
    cloud.sockets.answer(from, reportView(device, device.channels.map(channelView)));
  },
  update_state(cloud, from, frame) {
    const { user } = from.session;
    const device = deviceFor(cloud, user, frame, 2);
    if (typeof device === 'string') return device;
    const data = asRecord(frame.data);
    if (!data) return 'no data';
    if (device.conduct.silent) return 'silent';
    const manages = levelIn(user, device.zone) === 1;
    return takeCommand(cloud, device, { index: frame.index, data, manages });
  },
};

export function takeFrame(cloud: Cloud, from: Connection, value: unknown): string | undefined {
  const frame = asRecord(value);
  const handler =
    typeof frame?.command === 'string' && Object.hasOwn(HANDLERS, frame.command)
      ? HANDLERS[frame.command]
      : undefined;
  if (!frame || !handler) return 'unknown command';
  return handler(cloud, from, frame) ?? undefined;
}

function deviceFor(
  cloud: Cloud,
  user: User,
  { pk }: Frame,
  level: Level,
): Installed | 'no such device' | 'not allowed' {
  const device = typeof pk === 'number' ? cloud.world.devices.get(pk) : undefined;
  const own = device && levelIn(user, device.zone);
  if (!own) return 'no such device';
  return own > level ? 'not allowed' : device;
}
