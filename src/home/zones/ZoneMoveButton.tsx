import { useState } from 'react';
import { type AccessibilityActionEvent, StyleSheet } from 'react-native';
import { select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppActionSheet, type SheetAction } from '../../ui/dialogs/AppActionSheet';
import { DragHandle } from '../../ui/lists/DragHandle';

/** One place each. Absent where there is none to go to, or no right to. */
export interface ZoneMoves {
  onMoveUp?: () => void;
  onMoveDown?: () => void;
}

interface Props extends ZoneMoves {
  /** The name of the room. */
  name: string;
  /** A new order is being saved. */
  busy: boolean;
  /** The card is being dragged by this button, which stays even if the right to move rooms is lost. */
  dragging: boolean;
}

/** The card is dragged by it, and pressed it moves the card for those who cannot drag. */
export function ZoneMoveButton({ name, onMoveUp, onMoveDown, busy, dragging }: Props) {
  const { theme } = useActiveTheme();
  // The room may have reached the end of the list meanwhile: an open menu stays as it was.
  const [menu, setMenu] = useState<{ open: boolean; moves: ZoneMoves }>({ open: false, moves: {} });
  const canMove = Boolean(onMoveUp ?? onMoveDown);
  if (!canMove && !menu.open && !dragging) return null;
  return (
    <DragHandle style={[styles.place, select({ left: space.tiny }, { right: space.tiny })]}>
      <AppIconButton
        {...zoneMoveActions({ onMoveUp, onMoveDown })}
        name="drag-indicator"
        size={22}
        color={theme.textSecondary}
        accessibilityLabel={`${i18n.t('home.zoneActionsTitle')}: ${name}`}
        accessibilityState={{ expanded: menu.open }}
        disabled={!canMove}
        busy={busy}
        onPress={() => setMenu({ open: true, moves: { onMoveUp, onMoveDown } })}
      />
      <AppActionSheet
        visible={menu.open}
        onClose={() => setMenu({ ...menu, open: false })}
        title={name}
        cancelLabel={i18n.t('public.cancel')}
        actions={sheetActions(menu.moves)}
      />
    </DragHandle>
  );
}

function sheetActions({ onMoveUp, onMoveDown }: ZoneMoves): SheetAction[] {
  return [
    ...(onMoveUp ? [{ label: i18n.t('home.moveZoneEarlier'), onPress: onMoveUp }] : []),
    ...(onMoveDown ? [{ label: i18n.t('home.moveZoneLater'), onPress: onMoveDown }] : []),
  ];
}

/** The same moves for screen readers, which offer them on the focused control. */
export function zoneMoveActions({ onMoveUp, onMoveDown }: ZoneMoves) {
  return {
    accessibilityActions: [
      ...(onMoveUp ? [{ name: 'decrement', label: i18n.t('home.moveZoneEarlier') }] : []),
      ...(onMoveDown ? [{ name: 'increment', label: i18n.t('home.moveZoneLater') }] : []),
    ],
    onAccessibilityAction({ nativeEvent }: AccessibilityActionEvent) {
      if (nativeEvent.actionName === 'decrement') onMoveUp?.();
      if (nativeEvent.actionName === 'increment') onMoveDown?.();
    },
  };
}

const styles = StyleSheet.create({ place: { position: 'absolute', top: space.small } });
