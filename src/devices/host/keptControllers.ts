import type { Registration } from '../../core/model/types';
import { createStore, type Unsubscribe } from '../../core/shapes/store';
import type { ScreenInFront } from '../interaction/screenInFront';

/** What commands a device. */
export interface KeptController {
  subscribe: (listener: () => void) => Unsubscribe;
  /** Runs while a card shows the device. Returns the function that ends it. */
  start: () => Unsubscribe;
  /** Something is under way that must outlive the card. */
  isBusy: () => boolean;
}

interface Kept<Controller> {
  controller: Controller;
  /** Runs while a card shows the device, and then until its last command has ended. */
  show: () => Unsubscribe;
}

type Named = Pick<Registration, 'pk'>;

export type Keeper<Controller> = (device: Named, screen: ScreenInFront) => Kept<Controller>;

/**
 * A long list takes cards away and makes them anew while it scrolls. What was pressed must outlive
 * them, so each screen has one controller for a device, however often a card of it is made.
 */
export function createKeeper<Controller extends KeptController>(
  create: (device: Named, screen: ScreenInFront) => Controller,
): Keeper<Controller> {
  const screens = new WeakMap<ScreenInFront, Map<string, Kept<Controller>>>();
  return (device, screen) => {
    const devices = screens.get(screen) ?? new Map<string, Kept<Controller>>();
    screens.set(screen, devices);
    const key = String(device.pk);
    const kept = devices.get(key) ?? keep(create(device, screen));
    devices.set(key, kept);
    return kept;
  };
}

function keep<Controller extends KeptController>(controller: Controller): Kept<Controller> {
  let cards = 0;
  let stops: Unsubscribe[] = [];

  function restWhenDone(): void {
    if (cards > 0 || controller.isBusy()) return;
    const ended = stops;
    stops = [];
    ended.forEach((stop) => stop());
  }

  return {
    controller,
    show() {
      cards += 1;
      if (stops.length === 0) stops = [controller.start(), controller.subscribe(restWhenDone)];
      return () => {
        cards -= 1;
        restWhenDone();
      };
    },
  };
}

/** Milliseconds within which a turned screen has drawn its cards anew. */
const REDRAW = 500;

/** Whether the dialog of a device is open. It stays open when the screen is turned. */
export const keepDetails = createKeeper(() => {
  const store = createStore(false);
  let cards = 0;
  return {
    ...store,
    isBusy: () => false,
    start(): Unsubscribe {
      cards += 1;
      return () => {
        cards -= 1;
        setTimeout(() => cards === 0 && store.getSnapshot() && store.publish(false), REDRAW);
      };
    },
  };
});

/**
 * What someone does in the dialog of a device: the chosen tab, a half-typed entry. Turning the screen
 * keeps it, each opening starts anew.
 */
export function keepInDialog<State>(initial: State) {
  return createKeeper((device, screen) => {
    const store = createStore(initial);
    const startAnew = () => store.publish(initial);
    keepDetails(device, screen).controller.subscribe((isOpen) => {
      if (isOpen) startAnew();
    });
    return { ...store, startAnew, isBusy: () => false, start: () => () => undefined };
  });
}
