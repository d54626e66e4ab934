import type { LiveHome, ToldChannels } from '../../core/family/liveHome';
import type { DeviceAccess } from '../../core/model/access';
import type { ResourceId } from '../../core/model/types';
import type { PanelOwner } from '../../core/panel/types';
import type { ReadableStore, Unsubscribe } from '../../core/shapes/store';
import type { OutgoingMessage } from '../../core/socket/protocol';
import type { SendOptions, UserWebSocketSendResult } from '../../core/socket/sending';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { commandOwner } from '../deviceIdentity';
import type { FirmwarePolicy } from '../firmware/policy/createFirmwarePolicy';
import type { InteractionOwner } from '../interaction/interactionOwner';

/** What the controller of one special device works with. */
export interface SpecialDevicePorts {
  pk: ResourceId;
  home: Pick<LiveHome, 'getSnapshot' | 'confirmed' | 'device' | 'access' | 'follow' | 'takeReport'>;
  send: (message: OutgoingMessage, options?: SendOptions) => Promise<UserWebSocketSendResult>;
  firmware: Pick<FirmwarePolicy, 'isBlocked' | 'subscribe'>;
  connection: {
    isOpen: () => boolean;
    subscribe: (listener: () => void) => Unsubscribe;
    isAnswering: UserWebsocket['isAnswering'];
  };
  /** The screen that shows the device. */
  owner: InteractionOwner;
  panelOwner: PanelOwner;
  /** Whether the dialog of the device is open. */
  dialog: ReadableStore<boolean>;
}

interface Handlers {
  /** Something was told of the device; `isLive` when it just reported its state. */
  onNews: (isLive: boolean) => void;
  /** Another device stands behind the registration. */
  onReplaced: () => void;
  /** What the user may do with it is confirmed, and not what it was. */
  onRights: (access: DeviceAccess) => void;
  /** The firmware must be updated before the device takes commands. */
  onBlocked: () => void;
  /** Somebody looks at its dialog from now on, or the device came back while they did. */
  onOpened?: () => void;
  /** The dialog was closed. */
  onClosed?: () => void;
  /** Asks the device for its state: when it comes into view, and after a lost connection. */
  ask: () => void;
}

/** Follows all that decides over the state and the commands of a special device. */
export function watchDevice(
  { pk, home, firmware, connection, owner, dialog }: SpecialDevicePorts,
  { onNews, onReplaced, onRights, onBlocked, onOpened, onClosed, ask }: Handlers,
): Unsubscribe {
  const identity = () => {
    const registration = home.device(pk);
    return registration && commandOwner(registration);
  };
  let known = identity();
  let openedFor = '';
  let isConnected = connection.isOpen();
  let isInFront = owner.getSnapshot();
  let granted: DeviceAccess | null = null;

  /** While the home is read nobody has lost a right. */
  function checkRights(): void {
    const access = home.access(pk);
    if (!home.getSnapshot().isConfirmed || access === granted) return;
    granted = access;
    onRights(access);
  }
  function checkFirmware(): void {
    if (firmware.isBlocked(pk)) onBlocked();
  }
  /** An open dialog asks by itself. */
  function comeIntoView(): void {
    if (isInFront && !dialog.getSnapshot()) ask();
  }
  function lookAtDialog(): void {
    const isOnline = Boolean(home.device(pk)?.device.is_online);
    const isSeen = dialog.getSnapshot() && isInFront;
    const next = isSeen ? `${known} ${isOnline}` : '';
    if (next === openedFor) return;
    openedFor = next;
    if (!isSeen) return;
    onOpened?.();
    ask();
  }

  function hear(told: ToldChannels): void {
    const next = identity();
    // While another home is on the screen nothing is known of this device.
    if (!next) return;
    if (known && next !== known) onReplaced();
    known = next;
    onNews(told.has(0));
    checkRights();
    lookAtDialog();
  }

  const stops = [
    home.follow(pk, hear),
    firmware.subscribe(pk, checkFirmware),
    connection.subscribe(() => {
      const wasConnected = isConnected;
      isConnected = connection.isOpen();
      if (isConnected && !wasConnected && isInFront) ask();
    }),
    dialog.subscribe((isOpen) => {
      if (!isOpen) onClosed?.();
      lookAtDialog();
    }),
    owner.subscribe(() => {
      const wasInFront = isInFront;
      isInFront = owner.getSnapshot();
      if (isInFront === wasInFront) return;
      if (isInFront) comeIntoView();
      lookAtDialog();
    }),
  ];
  onNews(false);
  checkRights();
  checkFirmware();
  comeIntoView();
  lookAtDialog();
  return () => stops.forEach((stop) => stop());
}

/** Milliseconds that a press waits for the rights while the home is read. */
const RIGHTS_TIMEOUT = 5000;

/** Whether the command may be sent. It is aborted when that cannot be told in time. */
export async function awaitRights(
  home: SpecialDevicePorts['home'],
  command: AbortController,
): Promise<boolean> {
  const timer = setTimeout(() => command.abort(), RIGHTS_TIMEOUT);
  const isConfirmed = await home.confirmed(command.signal);
  clearTimeout(timer);
  return isConfirmed;
}
