import { mayEdit } from './access.ts';
import { nextRun } from './calendar.ts';
import type { Cloud } from './cloud.ts';
import { fires } from './conditions.ts';
import { takeCommand } from './devices/commands.ts';
import { causedBy } from './devices/reports.ts';
import type { Action, Channel, ChannelData, Installed, Scene } from './records.ts';

/** Runs the scene now, whether it is on or off. */
export function launch(cloud: Cloud, scene: Scene) {
  // Whatever the scene sets off, at once or later, must not start it again.
  if (cloud.causes.has(scene.pk)) return;
  causedBy(cloud, new Set([...cloud.causes, scene.pk]), () => {
    for (const action of scene.actions) carryOut(cloud, action);
  });
}

function carryOut(cloud: Cloud, action: Action) {
  const device = cloud.world.devices.get(action.registration);
  const channel = device?.channels.find(({ pk }) => pk === action.channel);
  if (!device || !channel || device.needsUpdate || device.conduct.silent) return;
  const data = 'value' in action ? { ...action.data, value: action.value } : action.data;
  takeCommand(cloud, device, channel.index, { data, manages: true });
}

/** Starts the scenes that waited for this change. */
export function noticeChange(
  cloud: Cloud,
  { zone, link }: Installed,
  channel: Channel,
  before: ChannelData,
) {
  if (link === 'WEBSOCKET') return;
  for (const scene of zone.home.scenes) {
    if (!scene.active) continue;
    const started = scene.conditions.some(
      (entry) => entry.channel === channel.pk && fires(entry.condition, before, channel.data),
    );
    if (started) launch(cloud, scene);
  }
}

/** Sets the scene's clock to its next moment; to be called after every change of the scene. */
export function schedule(cloud: Cloud, scene: Scene) {
  scene.timer?.cancel();
  scene.timer = undefined;
  if (!scene.active) return;
  const now = cloud.clock.now();
  const runs = scene.moments.map((moment) => nextRun(moment, now) ?? Infinity);
  const next = Math.min(...runs);
  if (next === Infinity) return;
  scene.timer = cloud.clock.after(next - now, () => {
    schedule(cloud, scene);
    launch(cloud, scene);
  });
}

export function startScenes(cloud: Cloud) {
  for (const scene of cloud.world.scenes.values()) schedule(cloud, scene);
}

/** Turns the scene on or off, for everyone who manages the home to see. */
export function setActive(cloud: Cloud, scene: Scene, active: boolean) {
  const changed = scene.active !== active;
  scene.active = active;
  schedule(cloud, scene);
  if (!changed) return;
  const { home } = scene;
  const managers = [home.owner, ...home.members.map(({ user }) => user)].filter((user) =>
    mayEdit(user, home),
  );
  const frame = { command: 'update_scene', pk: scene.pk, state: active ? 1 : 2 };
  cloud.sockets.send(managers, frame);
}
