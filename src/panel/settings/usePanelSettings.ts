import { useCallback, useState } from 'react';
import { useStore } from '../../core/shapes/useStore';
import { panelText } from '../../i18n/panelText';
import { useBackPress } from '../../ui/surface/useBackPress';
import type { Columns } from './columns';
import { goTo, settingsPlace, type SettingsView, shownPlace, VIEWS } from './settingsPlace';
import { usePanel } from './usePanel';
import { usePanelAdminActions } from './usePanelAdminActions';

const UNCHANGED = { dirty: false, pending: false };

/** The way through the panel's settings. `isActive`: whether they are in front. */
export function usePanelSettings(isActive: boolean) {
  const panel = usePanel();
  const admin = usePanelAdminActions({ active: isActive });
  const place = shownPlace(useStore(settingsPlace), panel);
  const view = isActive ? place.view : 'overview';
  const { parent, hasForm, discard } = VIEWS[view];
  const [form, reportForm] = useState(UNCHANGED);
  const reportPending = useCallback(
    (isPending: boolean) => reportForm({ dirty: false, pending: isPending }),
    [],
  );
  // A lock takes a form away with all that was entered, and without its last report.
  const { dirty, pending: isFormBusy } = hasForm ? form : UNCHANGED;
  const pending = admin.pending || isFormBusy;

  function open(next: SettingsView) {
    if (next === 'unlock') goTo(next);
    else void admin.run(() => goTo(next));
  }

  function back() {
    if (pending || !parent) return;
    if (dirty && discard) {
      admin.confirm({
        title: panelText('discard'),
        message: panelText(discard),
        destructive: true,
        onAccept: () => goTo(parent),
      });
    } else {
      goTo(parent);
      admin.clearError();
    }
  }

  useBackPress(isActive && parent !== null ? back : undefined);

  return { view, notice: place.notice, admin, pending, open, back, reportForm, reportPending };
}

export interface SettingsViewProps {
  settings: ReturnType<typeof usePanelSettings>;
  columns: Columns;
}
