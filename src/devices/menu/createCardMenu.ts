import type { FamilySelection } from '../../core/family/selection';
import { sameID } from '../../core/model/records';
import type { Family, Registration } from '../../core/model/types';
import type { panelRuntime } from '../../core/panel/panelRuntime';
import { mayUseRoute } from '../../core/panel/policy';
import { mayRequest } from '../../core/panel/requestRules';
import { routes } from '../../core/routes';
import type { SessionSnapshot } from '../../core/session/createSessionController';
import { createStore, type ReadableStore, type Unsubscribe } from '../../core/shapes/store';
import type { PlainTextKey } from '../../i18n/i18n';
import { levelAccess } from '../deviceAccess';
import type { InteractionOwner } from '../interaction/interactionOwner';
import {
  createDeviceMenuLifecycle,
  type DeviceMenuFailure,
  type DeviceMenuOwner,
} from './createDeviceMenuLifecycle';
import type { DeviceMenuInput } from './deviceMenuDetail';
import type { DeviceMenuAction } from './deviceMenuPermission';

/** The screens that the menu leads to. */
const SCREENS = {
  about: routes.REGISTRATION_ABOUT,
  edit: routes.REGISTRATION_EDIT,
  update: routes.REGISTRATION_UPDATE,
  settings: routes.REGISTRATION_SETTINGS,
} as const;

export type DeviceScreenAction = keyof typeof SCREENS;
export type DeviceScreen = (typeof SCREENS)[DeviceScreenAction];

export const deviceScreenOf = (action: DeviceScreenAction): DeviceScreen => SCREENS[action];

/** The device as its card shows it, with its access context, and the home that holds it. */
export interface MenuCard {
  registration: Registration;
  family: Pick<Family, 'pk'> | null | undefined;
}

export interface CardMenuPorts {
  selection: () => FamilySelection;
  session: Pick<ReadableStore<SessionSnapshot>, 'getSnapshot' | 'subscribe'>;
  panel: Pick<typeof panelRuntime, 'getSnapshot' | 'subscribe'>;
  /** The screen that shows the card. */
  owner: InteractionOwner;
  requestDetail: Parameters<typeof createDeviceMenuLifecycle>[0]['requestDetail'];
  deleteDetail: Parameters<typeof createDeviceMenuLifecycle>[0]['deleteDetail'];
  open: (screen: DeviceScreen, registration: Registration) => void;
  /** After the device has gone, no screen about it may stay. */
  leave: () => void;
  /** What it returns withdraws the question. */
  confirmDeletion: (onAccept: () => void, onCancel: () => void) => () => void;
  warn: (messageKey: PlainTextKey) => void;
}

interface CardMenuState {
  /** Shown as soon and as long as the card may use its menu. */
  isOpen: boolean;
}

/** The action menu of one card. One action runs at a time. */
export function createCardMenu(initial: MenuCard, ports: CardMenuPorts) {
  const { selection, session, panel, owner: screen } = ports;
  const store = createStore<CardMenuState>({ isOpen: false });
  let card = initial;
  let running: { owner: DeviceMenuOwner } | null = null;
  let withdrawQuestion = () => {};

  const lifecycle = createDeviceMenuLifecycle({
    getInput,
    requestDetail: ports.requestDetail,
    deleteDetail: ports.deleteDetail,
  });

  function getInput(): DeviceMenuInput {
    const { generation, selectedFamily, status } = selection();
    const { enabled, policyGeneration } = panel.getSnapshot();
    return {
      ...card,
      sessionGeneration: session.getSnapshot().generation,
      familyGeneration: generation,
      selectedFamilyID: selectedFamily?.pk,
      familyStatus: status,
      panelEnabled: enabled,
      policyGeneration,
      active: status === 'ready' && mayShow(),
    };
  }

  /** Holds also while the home loads anew: an open menu waits for it. */
  function mayShow(): boolean {
    const { registration, family } = card;
    return (
      levelAccess(registration).canUse &&
      screen.getSnapshot() &&
      session.getSnapshot().status === 'authenticated' &&
      sameID(selection().selectedFamily?.pk, family?.pk) &&
      panelAllows(panel.getSnapshot(), registration)
    );
  }

  function setOpen(isOpen: boolean): void {
    if (isOpen !== store.getSnapshot().isOpen) store.publish({ isOpen });
  }

  /** Drops what the new surroundings made void. */
  function follow(): void {
    lifecycle.sync();
    if (running && !lifecycle.current(running.owner)) running = null;
    if (!mayShow()) setOpen(false);
    const isWaiting = store.getSnapshot().isOpen && lifecycle.getSnapshot().status === 'idle';
    if (isWaiting) void lifecycle.load();
  }

  function begin(): { owner: DeviceMenuOwner } | null {
    if (running && !lifecycle.current(running.owner)) running = null;
    const owner = lifecycle.capture();
    if (running || !lifecycle.current(owner)) return null;
    running = { owner };
    return running;
  }

  function finish(action: { owner: DeviceMenuOwner }): void {
    if (running === action) running = null;
  }

  function recover(failure: DeviceMenuFailure): void {
    if (failure.cancelled || !getInput().active) return;
    if (failure.reason) ports.warn(failure.messageKey);
    // The menu itself says what went wrong, and offers another try.
    else setOpen(true);
  }

  async function open(action: DeviceScreenAction): Promise<void> {
    const step = begin();
    if (!step) return;
    const target = SCREENS[action];
    if (mayUseRoute(panel.getSnapshot(), target)) {
      const verdict = await lifecycle.authorize(action, step.owner, action !== 'about');
      if (verdict.ok) ports.open(target, verdict.data);
      else recover(verdict);
    }
    finish(step);
  }

  async function askToRemove(): Promise<void> {
    if (panel.getSnapshot().enabled) return;
    const step = begin();
    if (!step) return;
    const verdict = await lifecycle.authorize('delete', step.owner, true);
    if (verdict.ok && lifecycle.current(step.owner)) {
      withdrawQuestion = ports.confirmDeletion(
        () => void remove(step),
        () => finish(step),
      );
      return;
    }
    finish(step);
    if (!verdict.ok) recover(verdict);
  }

  async function remove(step: { owner: DeviceMenuOwner }): Promise<void> {
    // The home may have been loaded anew during the question. The rights are asked for again anyway.
    const owner = lifecycle.capture();
    const result = await lifecycle.remove(owner);
    if (result.ok && lifecycle.current(owner)) ports.leave();
    if (!result.ok) recover(result);
    finish(step);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    lifecycle,

    /** Takes the card as it is shown now. */
    update(next: MenuCard): void {
      card = next;
      follow();
    },

    /** Runs while the card is shown. Returns the function that ends it. */
    start(): Unsubscribe {
      lifecycle.activate();
      const stops = [
        session.subscribe(follow),
        panel.subscribe(follow),
        screen.subscribe(() => (screen.getSnapshot() ? follow() : close())),
      ];
      return () => {
        stops.forEach((stop) => stop());
        withdrawQuestion();
        lifecycle.dispose();
      };
    },

    show(): void {
      if (!mayShow()) return;
      setOpen(true);
      void lifecycle.open();
    },
    /** Closes the menu and gives up what it was loading. */
    close,
    /** Closes the menu for an action, which goes on with what was loaded. */
    choose(action: DeviceMenuAction): void {
      setOpen(false);
      void (action === 'delete' ? askToRemove() : open(action));
    },
  };

  function close(): void {
    setOpen(false);
    lifecycle.close();
  }
}

export type CardMenu = ReturnType<typeof createCardMenu>;

function panelAllows(
  state: ReturnType<CardMenuPorts['panel']['getSnapshot']>,
  { pk }: Registration,
): boolean {
  return (
    !state.enabled ||
    (state.foreground &&
      !state.sleeping &&
      !state.validating &&
      mayRequest(state, 'get', `registration/${pk}`))
  );
}
