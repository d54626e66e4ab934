import type { Registration } from '../../../core/model/types';
import { useStore } from '../../../core/shapes/useStore';
import { keepCommander } from '../../commands/deviceLine';
import type { DeviceControlAccess } from '../../deviceAccess';
import { keepInDialog } from '../../host/keptControllers';
import { useKeptController } from '../../host/useKeptController';
import { channelZero } from '../channelZero';
import { useControlAccess } from '../../host/useControlAccess';
import { createDoorbellController, type DoorbellEditing } from './createDoorbellController';
import {
  type DoorbellConfig,
  type DoorbellDraft,
  type DoorbellFeedback,
  type DoorbellValidation,
  readDoorbellConfig,
  readDoorbellFeedback,
  validateDoorbellConfig,
} from './doorbellModel';

type Operations = Omit<
  ReturnType<typeof createDoorbellController>,
  'getSnapshot' | 'subscribe' | 'start' | 'isBusy'
>;

export interface DoorbellController extends Omit<DoorbellEditing, 'changes'>, Operations {
  access: DeviceControlAccess;
  /** What the device has; null while it has not reported a valid configuration. */
  authoritative: DoorbellConfig | null;
  /** The same with what was changed and not saved. */
  draft: DoorbellDraft | null;
  dirtyKeys: readonly string[];
  validation: DoorbellValidation;
  feedback: DoorbellFeedback;
  isOnline: boolean;
  canSave: boolean;
  tab: DoorbellTab;
  showTab: (tab: DoorbellTab) => void;
}

export type DoorbellTab = 'status' | 'configuration';

const keepController = keepCommander(createDoorbellController);
/** What the dialog shows. */
const keepTab = keepInDialog<DoorbellTab>('status');

export function useContactlessDoorbellController({
  reg,
}: {
  reg: Registration;
}): DoorbellController {
  const controller = useKeptController(keepController, reg);
  const { changes, pending, result } = useStore(controller);
  const dialog = useKeptController(keepTab, reg);
  const tab = useStore(dialog);
  const access = useControlAccess(reg.pk);
  const channel = channelZero(reg);
  const authoritative = readDoorbellConfig(channel);
  const draft = authoritative && { ...authoritative, ...changes };
  const validation = validateDoorbellConfig(draft, { coerce: true });
  const dirtyKeys = Object.keys(changes);
  const isOnline = Boolean(reg.device.is_online);
  const mayEdit = access.canEdit && !access.firmwareBlocked;
  return {
    ...controller,
    tab,
    showTab: dialog.publish,
    access,
    authoritative,
    draft,
    dirtyKeys,
    validation,
    feedback: readDoorbellFeedback(channel),
    pending,
    result,
    isOnline,
    canSave: mayEdit && isOnline && !pending && dirtyKeys.length > 0 && validation.valid,
  };
}
