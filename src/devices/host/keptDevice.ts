import { createStore, type Unsubscribe } from '../../core/shapes/store';
import type { DeviceController } from '../commands/createDeviceController';
import type { InteractionOwner } from '../interaction/interactionOwner';
import type { LiveDevice, LiveDeviceInput } from './createLiveDevice';

/** Milliseconds within which a turned screen has drawn its cards anew. */
const REDRAW = 500;

/**
 * What a screen knows of one device: its live copy and its commands. A long list takes cards away and
 * makes them anew while it scrolls; what was pressed and what was reported must outlive them.
 */
export function createKeptDevice(live: LiveDevice) {
  const details = createStore(false);
  let controller: DeviceController | null = null;
  let accessContext: LiveDeviceInput['accessContext'] | undefined;
  let cards = 0;
  let stopLive: Unsubscribe | null = null;
  let stopController: Unsubscribe | null = null;

  function begin(): void {
    stopLive ??= live.start();
    if (!controller || stopController) return;
    const stops = [controller.start(), controller.subscribe(restWhenDone), live.subscribe(follow)];
    stopController = () => stops.forEach((stop) => stop());
  }

  /** Without a card nobody else tells the commands what the device reports. */
  function follow(): void {
    if (cards === 0) controller?.follow({ ...live.getSnapshot(), __accessContext: accessContext });
  }

  function restWhenDone(): void {
    const isWaiting = Object.keys(controller?.getSnapshot().pending ?? {}).length > 0;
    if (cards > 0 || isWaiting) return;
    const stops = [stopController, stopLive];
    stopController = null;
    stopLive = null;
    stops.forEach((stop) => stop?.());
  }

  return {
    getSnapshot: live.getSnapshot,
    subscribe: live.subscribe,
    /** Whether the dialog of the device is open. */
    details,

    update(input: LiveDeviceInput): void {
      accessContext = input.accessContext;
      live.update(input);
    },

    /** The same one for every card of the device. */
    controllerOf(create: () => DeviceController): DeviceController {
      controller ??= create();
      return controller;
    },

    /** Runs while a card shows the device, and then until its last command has ended. */
    show(): Unsubscribe {
      cards += 1;
      begin();
      return () => {
        cards -= 1;
        restWhenDone();
        if (details.getSnapshot()) {
          setTimeout(() => cards === 0 && details.publish(false), REDRAW);
        }
      };
    },
  };
}

export type KeptDevice = ReturnType<typeof createKeptDevice>;

const screens = new WeakMap<InteractionOwner, Map<string, KeptDevice>>();

/** The one device of that name on the screen. */
export function keptDeviceOf(
  screen: InteractionOwner,
  pk: unknown,
  create: () => LiveDevice,
): KeptDevice {
  const devices = screens.get(screen) ?? new Map<string, KeptDevice>();
  screens.set(screen, devices);
  const key = String(pk);
  const device = devices.get(key) ?? createKeptDevice(create());
  devices.set(key, device);
  return device;
}
