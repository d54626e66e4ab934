/*
 * Turns reports about the app, idling, the network and the live line into calls of the given
 * callbacks. Foreground, sleep and network also go into panelRuntime, ahead of the calls for
 * coming back, waking and reconnecting, because the policy's callbacks read them there. The line's
 * state stays local.
 */
import type { PanelIdleController } from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import type { Unsubscribe } from '../../core/shapes/store';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { isAppActive, subscribe as subscribeApp } from '../../platform/appState';
import { isOnline, subscribe as subscribeNetwork } from '../../platform/network';

interface Happenings {
  appComes: () => void;
  appGoes: () => void;
  panelSleeps: () => void;
  panelWakes: () => void;
  networkReturns: () => void;
  /** The live connection is open again. Nobody knows what changed while it was gone. */
  lineReturns: () => void;
}

/**
 * Follows the app, the panel's sleep, the network and the live connection: writes down how they are, for
 * the rules to judge by, and tells what happens.
 */
export function followSurroundings(
  idle: PanelIdleController | null,
  happenings: Happenings,
): Unsubscribe {
  const { publish, getSnapshot: panel } = panelRuntime;
  // Null until the first report, so being online at the start does not count as a return; false,
  // then true does.
  let wasOnline: boolean | null = null;
  // Starts as false, so the first open connection already counts as a return.
  let wasConnected = false;

  function followApp(foreground: boolean): void {
    if (foreground === panel().foreground) return;
    publish({ foreground });
    if (foreground) happenings.appComes();
    else happenings.appGoes();
  }

  function followNetwork(network: boolean): void {
    const isBack = network && wasOnline === false;
    wasOnline = network;
    if (network !== panel().network) publish({ network });
    if (isBack) happenings.networkReturns();
  }

  function followIdle(): void {
    const sleeping = idle?.getSnapshot().sleeping ?? false;
    // Runs on every report while asleep, even without a change, and before sleep is published.
    if (sleeping) happenings.panelSleeps();
    if (sleeping === panel().sleeping) return;
    publish({ sleeping });
    if (!sleeping) happenings.panelWakes();
  }

  const stops = [
    subscribeApp((state) => followApp(isAppActive(state))),
    subscribeNetwork((network) => followNetwork(isOnline(network))),
    UserWebsocket.getInstance().subscribeConnection(({ connected }) => {
      const isBack = connected && !wasConnected;
      wasConnected = connected;
      if (isBack) happenings.lineReturns();
    }),
    ...(idle ? [idle.subscribe(followIdle)] : []),
  ];
  // Published directly, so this line itself calls neither appComes nor appGoes.
  publish({ foreground: isAppActive() });
  // Takes over a sleep that began before the subscription.
  followIdle();
  return () => stops.forEach((stop) => stop());
}
