import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { usePanelIdleBlock } from '../../core/panel/panelContexts';
import { i18n } from '../../i18n/i18n';
import { askBeforeClosing } from '../../platform/closingPage';
import { showAlert } from '../dialogs/alerts';
import {
  createLeaveGuard,
  permitNextLeave,
  type LeaveDialogs,
  type NavigationPermit,
  type UnsavedState,
} from './leaveGuard';

interface Options extends UnsavedState {
  /** By this the screen itself allows its next leave, after a save for example. */
  permitRef?: NavigationPermit;
}

/** Asks before a screen with unsaved input is left, and keeps it open while a save is under way. */
export function useUnsavedChanges({ dirty, submitting, permitRef }: Options): {
  allowNextNavigation: () => void;
} {
  const navigation = useNavigation();
  const [guard] = useState(() => createLeaveGuard(dialogs));
  const [ownPermit] = useState<NavigationPermit>(() => ({ current: false }));
  const permit = permitRef ?? ownPermit;
  usePanelIdleBlock(submitting, 'submission');

  useEffect(() => {
    if (!submitting) guard.submissionEnded();
  }, [guard, submitting]);

  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) =>
        guard.leaving({ dirty, submitting }, permit, {
          prevent: () => event.preventDefault(),
          repeat: () => navigation.dispatch(event.data.action),
        }),
      ),
    [navigation, guard, dirty, submitting, permit],
  );

  const isAtRisk = dirty || submitting;
  useEffect(() => (isAtRisk ? askBeforeClosing() : undefined), [isAtRisk]);

  return {
    allowNextNavigation: () => permitNextLeave(permit),
  };
}

const dialogs: LeaveDialogs = {
  showSaveInProgress: () => showAlert(i18n.t('public.save'), i18n.t('confirm.saveInProgress')),
  // Back, Escape and a press beside the dialog answer as its cancel button does.
  askToDiscard: ({ keepEditing, discard }) =>
    showAlert(i18n.t('confirm.discardTitle'), i18n.t('confirm.discardBody'), [
      { text: i18n.t('public.keepEditing'), style: 'cancel', onPress: keepEditing },
      { text: i18n.t('public.discard'), style: 'destructive', onPress: discard },
    ]),
};
