import type { PlainTextKey } from '../../i18n/i18n';
import type { Theme } from '../../theme/palettes';
import type { IconName } from '../../ui/text/AppIcon';
import type { FirmwareSnapshot } from './policy/firmwareSnapshots';
import { firmwareInstallConfirmed } from './policy/release';

export type FirmwareStatus =
  | 'waiting'
  | 'progress'
  | 'uncertain'
  | 'required'
  | 'checking'
  | 'unknown'
  | 'available'
  | 'current'
  | 'notRequired';

export interface FirmwareUpdatePresentation {
  status: FirmwareStatus;
  /** The device is being updated. */
  busy: boolean;
  /** It may still be updating. */
  uncertain: boolean;
  checking: boolean;
  /** There is a newer release than the installed one. */
  available: boolean;
  canStart: boolean;
}

/** Whether an update is under way, as far as the app knows. */
export function isUpdating(
  status: FirmwareSnapshot['update']['status'],
): status is 'waiting' | 'progress' {
  return status === 'waiting' || status === 'progress';
}

export function firmwareUpdatePresentation(snapshot: FirmwareSnapshot): FirmwareUpdatePresentation {
  const { update, required } = snapshot;
  const { metadata, metadataStatus } = update;
  const isComplete = metadataStatus === 'ready' && !!metadata;
  const available = isComplete && !firmwareInstallConfirmed(metadata.current, metadata.latest);
  const busy = isUpdating(update.status);
  const uncertain = update.status === 'uncertain';
  const checking = snapshot.checking || metadataStatus === 'loading';
  const isStartable = !busy && !uncertain && update.status !== 'cleared';
  return {
    busy,
    uncertain,
    checking,
    available,
    canStart: isStartable && (required || available),
    status: readStatus(snapshot, { checking, available, isComplete }),
  };
}

function readStatus(
  { update, required, error, known }: FirmwareSnapshot,
  { checking, available, isComplete }: Record<'checking' | 'available' | 'isComplete', boolean>,
): FirmwareStatus {
  const { status } = update;
  if (status === 'waiting' || status === 'progress' || status === 'uncertain') return status;
  if (required) return 'required';
  if (checking) return 'checking';
  if (error) return 'unknown';
  if (available) return 'available';
  if (known !== false) return 'unknown';
  return isComplete ? 'current' : 'notRequired';
}

export interface FirmwareStatusLook {
  /** Without one an indicator turns. */
  icon?: IconName;
  tone: keyof Pick<Theme, 'success' | 'warning' | 'accent' | 'textSecondary'>;
  title: PlainTextKey;
  body: PlainTextKey;
}

export const FIRMWARE_STATUS_LOOKS: Readonly<Record<FirmwareStatus, FirmwareStatusLook>> = {
  current: {
    icon: 'check-circle',
    tone: 'success',
    title: 'home.update.uptodateTitle',
    body: 'home.update.uptodateBody',
  },
  required: {
    icon: 'system-update',
    tone: 'warning',
    title: 'firmwarePolicy.required',
    body: 'firmwarePolicy.explanation',
  },
  available: {
    icon: 'system-update',
    tone: 'accent',
    title: 'home.update.availableTitle',
    body: 'home.update.availableBody',
  },
  notRequired: {
    icon: 'verified-user',
    tone: 'accent',
    title: 'firmwarePolicy.notRequired',
    body: 'home.update.notRequiredBody',
  },
  unknown: {
    icon: 'help-outline',
    tone: 'textSecondary',
    title: 'firmwarePolicy.unknown',
    body: 'home.update.unknownBody',
  },
  checking: {
    tone: 'accent',
    title: 'home.update.checking',
    body: 'requestState.loadingMessage',
  },
  waiting: { tone: 'accent', title: 'firmwarePolicy.waiting', body: 'home.update.updatingBody' },
  progress: { tone: 'accent', title: 'firmwarePolicy.updating', body: 'home.update.updatingBody' },
  uncertain: {
    icon: 'sync',
    tone: 'accent',
    title: 'home.update.awaitingTitle',
    body: 'home.update.awaitingBody',
  },
};
