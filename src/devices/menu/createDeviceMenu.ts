import type { ApiFailure, ApiRequestOptions, ApiResponse } from '../../core/api/response';
import type { LiveHome } from '../../core/family/liveHome';
import { isPlainRecord, sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import type { panelRuntime } from '../../core/panel/panelRuntime';
import { mayUseRoute } from '../../core/panel/policy';
import { mayRequest } from '../../core/panel/requestRules';
import { routes } from '../../core/routes';
import type { SessionSnapshot } from '../../core/session/createSessionController';
import { createStore, type ReadableStore, type Unsubscribe } from '../../core/shapes/store';
import type { PlainTextKey } from '../../i18n/i18n';
import type { ScreenInFront } from '../interaction/screenInFront';
import { type DeviceMenuAction, deviceMenuPermission } from './deviceMenuPermission';

/** The screens that the menu leads to. */
const SCREENS = {
  about: routes.REGISTRATION_ABOUT,
  edit: routes.REGISTRATION_EDIT,
  update: routes.REGISTRATION_UPDATE,
  settings: routes.REGISTRATION_SETTINGS,
} as const;

export type DeviceScreen = (typeof SCREENS)[keyof typeof SCREENS];
export const deviceScreenOf = (action: keyof typeof SCREENS): DeviceScreen => SCREENS[action];

export interface DeviceMenuState {
  /** The device that it was opened for. */
  readonly pk: ResourceId | null;
  readonly isOpen: boolean;
  readonly status: 'idle' | 'loading' | 'ready' | 'error' | 'permission' | 'deleting';
  /** Says why the last request failed. */
  readonly messageKey: PlainTextKey | null;
}

export interface DeviceMenuPorts {
  home: Pick<LiveHome, 'device' | 'access' | 'subscribe' | 'confirmed'>;
  session: Pick<ReadableStore<SessionSnapshot>, 'getSnapshot' | 'subscribe'>;
  panel: Pick<typeof panelRuntime, 'getSnapshot' | 'subscribe'>;
  /** Shows the devices. */
  screen: ScreenInFront;
  /** What it answers reaches the live home, from which everybody reads it. */
  requestDetail: (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse>;
  deleteDetail: (pk: ResourceId) => Promise<ApiResponse>;
  open: (screen: DeviceScreen, pk: ResourceId) => void;
  onDeleted: () => void;
  /** The deletion failed, and the person has left the menu meanwhile. */
  tellNotDeleted: (name: string, failure: ApiFailure) => void;
  /** Returns the function that takes the question off the screen. */
  confirmDeletion: (onAccept: () => void, onCancel: () => void) => () => void;
  warn: (messageKey: PlainTextKey) => void;
}

const UNREAD: ApiFailure = { ok: false, status: null, problem: 'TIMEOUT_ERROR', data: null };

export const CLOSED_MENU: DeviceMenuState = {
  pk: null,
  isOpen: false,
  status: 'idle',
  messageKey: null,
};

/**
 * The one action menu of a screen. What it does with a device rests on a fresh reading of it. One
 * action runs at a time, and ends silently when the person leaves or may no longer use the device.
 */
export function createDeviceMenu(ports: DeviceMenuPorts) {
  const { home, session, panel, screen } = ports;
  const store = createStore(CLOSED_MENU);
  const change = (fields: Partial<DeviceMenuState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  let work: AbortController | null = null;
  let withdrawQuestion = () => {};

  function mayShow(pk: ResourceId): boolean {
    return (
      home.access(pk).canUse &&
      screen.getSnapshot() &&
      session.getSnapshot().token !== null &&
      panelAllows(panel.getSnapshot(), pk)
    );
  }

  function stop(): void {
    work?.abort();
    work = null;
    withdrawQuestion();
    withdrawQuestion = () => {};
  }

  function close(): void {
    stop();
    store.publish(CLOSED_MENU);
  }

  /** Ends what is no longer allowed, after a change of home, session, panel or screen. */
  function follow(): void {
    const { pk } = store.getSnapshot();
    if (pk !== null && !mayShow(pk)) close();
  }

  /** Runs one action with the device, which ends silently when it is given up. */
  async function run(
    pk: ResourceId,
    action: (signal: AbortSignal) => Promise<unknown>,
  ): Promise<void> {
    stop();
    const own = new AbortController();
    work = own;
    await action(own.signal);
    if (work === own) work = null;
  }

  /** Reads the device anew. True when the reply holds all that the screens behind the menu need. */
  async function read(pk: ResourceId, signal: AbortSignal): Promise<boolean> {
    change({ status: 'loading', messageKey: null });
    const isConfirmed = await home.confirmed(signal);
    const reply = isConfirmed ? await ports.requestDetail(pk, { signal }) : UNREAD;
    if (signal.aborted || reply.cancelled || reply.stale) return false;
    if (!reply.ok) return fail(reply);
    if (!isWhole(reply.data, pk)) {
      change({ isOpen: true, status: 'error', messageKey: 'requestState.invalidMessage' });
      return false;
    }
    change({ status: 'ready' });
    return true;
  }

  /** The menu itself says what went wrong, and offers another try, unless the device has gone. */
  function fail({ status }: ApiResponse): false {
    if (status === 404) {
      close();
      ports.warn('error.gone');
      return false;
    }
    const isForbidden = status === 403;
    change({
      isOpen: true,
      status: isForbidden ? 'permission' : 'error',
      messageKey: isForbidden ? 'requestState.permissionMessage' : 'requestState.errorMessage',
    });
    return false;
  }

  /** Judges by the newest state of the device, and tells the person why an action is refused. */
  function isAllowed(pk: ResourceId, action: DeviceMenuAction): boolean {
    const device = home.device(pk);
    if (!device) return false;
    const { enabled } = panel.getSnapshot();
    const verdict = deviceMenuPermission(device, home.access(pk), action, enabled);
    if (!verdict.ok) ports.warn(verdict.messageKey);
    return verdict.ok;
  }

  const openScreen = (pk: ResourceId, action: keyof typeof SCREENS) =>
    run(pk, async (signal) => {
      const screen = SCREENS[action];
      if (!mayUseRoute(panel.getSnapshot(), screen)) return;
      const isKnown = action === 'about' && store.getSnapshot().status === 'ready';
      if (!isKnown && !(await read(pk, signal))) return;
      if (isAllowed(pk, action)) ports.open(screen, pk);
    });

  const askToRemove = (pk: ResourceId) =>
    run(pk, async (signal) => {
      if (!(await read(pk, signal)) || !isAllowed(pk, 'delete')) return;
      const isSure = await new Promise<boolean>((resolve) => {
        withdrawQuestion = ports.confirmDeletion(
          () => resolve(true),
          () => resolve(false),
        );
        signal.addEventListener('abort', () => resolve(false), { once: true });
      });
      withdrawQuestion = () => {};
      // The rights may have changed while the person was asked.
      if (!isSure || !(await read(pk, signal)) || !isAllowed(pk, 'delete')) return;
      change({ status: 'deleting' });
      const name = home.device(pk)?.name ?? '';
      const reply = await ports.deleteDetail(pk);
      if (reply.ok) {
        close();
        ports.onDeleted();
      } else if (!reply.cancelled && !reply.stale) {
        if (signal.aborted) ports.tellNotDeleted(name, reply);
        else fail(reply);
      }
    });

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    close,

    /** Runs while the screen is there. Returns the function that ends it. */
    start(): Unsubscribe {
      const stops = [home, session, panel, screen].map((source) => source.subscribe(follow));
      return () => {
        stops.forEach((end) => end());
        close();
      };
    },

    /** Opens it for a device, or tries again. */
    show(pk: ResourceId): void {
      if (!mayShow(pk)) return;
      store.publish({ ...CLOSED_MENU, pk, isOpen: true });
      void run(pk, (signal) => read(pk, signal));
    },

    /** Closes the menu for an action, which goes on alone. */
    choose(action: DeviceMenuAction): void {
      const { pk } = store.getSnapshot();
      if (pk === null) return;
      change({ isOpen: false });
      void (action === 'delete' ? askToRemove(pk) : openScreen(pk, action));
    },
  };
}

export type DeviceMenu = ReturnType<typeof createDeviceMenu>;

/** Whether the reply is about this device and whole enough for the screens behind the menu. */
function isWhole(detail: unknown, pk: ResourceId): boolean {
  if (!isPlainRecord(detail) || !isPlainRecord(detail['device'])) return false;
  const { product, settings, company } = detail['device'];
  return (
    sameID(detail['pk'], pk) &&
    typeof detail['name'] === 'string' &&
    isPlainRecord(product) &&
    typeof product['name'] === 'string' &&
    isPlainRecord(settings) &&
    isPlainRecord(company)
  );
}

function panelAllows(
  state: ReturnType<DeviceMenuPorts['panel']['getSnapshot']>,
  pk: ResourceId,
): boolean {
  return (
    !state.enabled ||
    (state.foreground &&
      !state.sleeping &&
      !state.validating &&
      mayRequest(state, 'get', `registration/${pk}`))
  );
}
