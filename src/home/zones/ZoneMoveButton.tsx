import { useState } from 'react';
import { type AccessibilityActionEvent, StyleSheet, View } from 'react-native';
import type { Zone } from '../../core/model/types';
import { select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppActionSheet } from '../../ui/dialogs/AppActionSheet';

/** One place each. Absent where there is none to go to, or no right to. */
export interface ZoneMoves {
  onMoveUp?: () => void;
  onMoveDown?: () => void;
}

interface Props extends ZoneMoves {
  zone: Zone;
  disabled: boolean;
}

/** Shows that the card can be dragged, and moves it for those who cannot drag. */
export function ZoneMoveButton({ zone, onMoveUp, onMoveDown, disabled }: Props) {
  const { theme } = useActiveTheme();
  const [open, setOpen] = useState(false);
  if (!onMoveUp && !onMoveDown) return null;
  return (
    <View style={[styles.place, select({ left: space.tiny }, { right: space.tiny })]}>
      <AppIconButton
        {...zoneMoveActions({ onMoveUp, onMoveDown })}
        name="drag-indicator"
        size={22}
        color={theme.textSecondary}
        accessibilityLabel={`${i18n.t('home.zoneActionsTitle')}: ${zone.name}`}
        accessibilityState={{ expanded: open }}
        disabled={disabled}
        onPress={() => setOpen(true)}
      />
      <AppActionSheet
        visible={open}
        onClose={() => setOpen(false)}
        title={zone.name}
        cancelLabel={i18n.t('public.cancel')}
        actions={[
          ...(onMoveUp ? [{ label: i18n.t('home.moveZoneEarlier'), onPress: onMoveUp }] : []),
          ...(onMoveDown ? [{ label: i18n.t('home.moveZoneLater'), onPress: onMoveDown }] : []),
        ]}
      />
    </View>
  );
}

/** The same for screen readers, which offer them on the focused control. */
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
