import { levelIn, mayEdit } from './access.ts';
import type { Cloud } from './cloud.ts';
import { takeCommand } from './devices/commands.ts';
import { updateFirmware } from './devices/firmware.ts';
import { later, liveView } from './devices/reports.ts';
import { takeSettings } from './devices/settings.ts';
import { asRecord } from './json.ts';
import type { Installed, Level, User } from './records.ts';
import { launch } from './scenes.ts';
import type { Connection } from './sockets.ts';
import { reportView } from './views.ts';

type Frame = Readonly<Record<string, unknown>>;

/** Why a frame had no effect; undefined when it had one. */
type Ignored = string | void;

const NEEDS_FIRMWARE = { command: 'error', code: 'FIRMWARE_UPDATE_REQUIRED' };

const HANDLERS: Readonly<
  Record<
    string,
    (cloud: Cloud, from: Connection, frame: Frame, note: (why: Ignored) => void) => Ignored
  >
> = {
  get_state(cloud, from, frame, note) {
    const device = deviceFor(cloud, from.session.user, frame, 3);
    if (typeof device === 'string') return device;
    if (device.conduct.silent === 'all') return 'silent';
    return inItsTime(cloud, device, note, () => {
      const channels = device.channels.map((channel) => liveView(device, channel));
      cloud.sockets.answer(from, reportView(device, channels));
    });
  },
  update_state(cloud, from, frame, note) {
    const { user } = from.session;
    const device = deviceFor(cloud, user, frame, 2);
    if (typeof device === 'string') return device;
    const data = asRecord(frame.data);
    if (!data) return 'no data';
    if (data.action !== 'cancel' && barred(cloud, from, device)) return 'needs a firmware update';
    if (device.conduct.silent) return 'silent';
    const manages = levelIn(user, device.zone) === 1;
    return inItsTime(cloud, device, note, () =>
      takeCommand(cloud, device, frame.index, { data, manages }),
    );
  },
  settings_update(cloud, from, frame, note) {
    const device = deviceFor(cloud, from.session.user, frame, 1);
    if (typeof device === 'string') return device;
    const settings = asRecord(frame.settings);
    if (!settings) return 'no settings';
    if (barred(cloud, from, device)) return 'needs a firmware update';
    if (device.conduct.silent) return 'silent';
    return inItsTime(cloud, device, note, () => takeSettings(cloud, device, settings));
  },
  firmware_update(cloud, from, frame) {
    const device = deviceFor(cloud, from.session.user, frame, 2);
    if (typeof device === 'string') return device;
    return device.conduct.silent ? 'silent' : updateFirmware(cloud, device);
  },
  launch_scene(cloud, from, { pk }) {
    const scene = typeof pk === 'number' ? cloud.world.scenes.get(pk) : undefined;
    if (!scene || !mayEdit(from.session.user, scene.home)) return 'no such scene';
    launch(cloud, scene);
  },
};

/** Answers why the frame had no effect, if it had none; a slow device tells `note` later. */
export function takeFrame(
  cloud: Cloud,
  from: Connection,
  value: unknown,
  note: (why: Ignored) => void,
): Ignored {
  const frame = asRecord(value);
  const command = frame?.command;
  if (!frame || typeof command !== 'string' || !Object.hasOwn(HANDLERS, command)) {
    return 'unknown command';
  }
  return HANDLERS[command]?.(cloud, from, frame, note);
}

function barred(cloud: Cloud, from: Connection, device: Installed): boolean {
  if (device.needsUpdate) cloud.sockets.answer(from, NEEDS_FIRMWARE);
  return device.needsUpdate;
}

let frames = 0;

/** Acts on a frame at once, or as late as the tests make this device. */
function inItsTime(
  cloud: Cloud,
  device: Installed,
  note: (why: Ignored) => void,
  act: () => Ignored,
): Ignored {
  const { replyMs } = device.conduct;
  if (replyMs === 0) return act();
  later(cloud, device, `frame ${++frames}`, replyMs, () => note(act()));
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
