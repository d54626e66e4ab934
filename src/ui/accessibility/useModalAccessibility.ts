import { useRef } from 'react';
import type { PressableInstance } from 'react-native';
import { usePanelIdleBlock } from '../../core/panel/panelContexts';
import { focusControl } from './focusControl';

/** Keeps the panel awake while a dialog is open, and leads to its first control. */
export function useModalAccessibility({ visible }: { visible: boolean; onClose?: () => void }) {
  usePanelIdleBlock(visible, 'dialog');
  const dialogRef = useRef<PressableInstance>(null);
  const initialFocusRef = useRef<PressableInstance>(null);
  return {
    dialogRef,
    initialFocusRef,
    focusInitialControl: () => focusControl(initialFocusRef.current),
  };
}
