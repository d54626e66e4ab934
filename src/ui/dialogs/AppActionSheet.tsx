import { useRef, type ReactNode, type Ref } from 'react';
import { ScrollView, StyleSheet, View, type PressableInstance } from 'react-native';
import { row, select } from '../../i18n/direction';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../accessibility/groupProps';
import { AppPressable } from '../buttons/AppPressable';
import { GlassView } from '../surface/GlassView';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { showAppMessage } from './flash';
import { Sheet } from './Sheet';

export interface SheetAction {
  label: string;
  onPress?: () => void;
  disabled?: boolean;
  /** Read out as a hint; says why when the action is disabled. */
  subtitle?: string;
  destructive?: boolean;
  accessibilityLabel?: string;
}

interface Props {
  visible: boolean;
  /** Gets `{ action: true }` before a chosen action runs, and nothing when the sheet is dismissed. */
  onClose: (reason?: { action: true }) => void;
  title?: string;
  actions?: readonly SheetAction[];
  /** Without it there is no button to cancel. */
  cancelLabel?: string;
  /** Between the title and the actions. */
  children?: ReactNode;
}

export function AppActionSheet({
  visible,
  onClose,
  title,
  actions = [],
  cancelLabel,
  children,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const initialFocusRef = useRef<PressableInstance>(null);

  function choose(action: SheetAction) {
    if (!action.disabled) {
      onClose({ action: true });
      action.onPress?.();
    } else if (action.subtitle) {
      showAppMessage({ message: action.subtitle, type: 'warning' });
    }
  }

  return (
    <Sheet
      bare
      visible={visible}
      onClose={() => onClose()}
      label={title || cancelLabel || ''}
      initialFocusRef={initialFocusRef}
      maxWidth={420}
      style={styles.sheet}
    >
      <GlassView strong radius={14} style={styles.panel}>
        {title ? (
          <AppText role="heading" aria-level={2} style={styles.title}>
            {title}
          </AppText>
        ) : null}
        {children}
        <ScrollView {...groupProps('menu', title)} style={styles.menu}>
          {actions.map((action, index) => (
            <ActionRow
              key={`${index} ${action.label}`}
              ref={index === 0 ? initialFocusRef : undefined}
              action={action}
              divided={index > 0 || Boolean(title)}
              onPress={() => choose(action)}
            />
          ))}
        </ScrollView>
      </GlassView>
      {cancelLabel ? (
        <GlassView strong radius={14}>
          <AppPressable
            ref={actions.length === 0 ? initialFocusRef : undefined}
            accessibilityLabel={cancelLabel}
            onPress={() => onClose()}
            insetFocus
            pressedStyle={styles.pressed}
            style={styles.row}
          >
            <AppText style={[styles.label, styles.cancel]}>{cancelLabel}</AppText>
          </AppPressable>
        </GlassView>
      ) : null}
    </Sheet>
  );
}

interface ActionRowProps {
  action: SheetAction;
  divided: boolean;
  onPress: () => void;
  ref?: Ref<PressableInstance>;
}

function ActionRow({ action, divided, onPress, ref }: ActionRowProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { label, subtitle, disabled = false, destructive = false } = action;
  const explained = disabled && Boolean(subtitle);
  return (
    <AppPressable
      ref={ref}
      // A disabled action answers a press with its reason, so it stays pressable.
      role="menuitem"
      accessibilityLabel={action.accessibilityLabel ?? label}
      accessibilityHint={subtitle}
      accessibilityState={{ disabled }}
      onPress={onPress}
      insetFocus
      pressedStyle={disabled ? undefined : styles.pressed}
      style={[styles.row, divided && styles.divided, explained && styles.besideInfo]}
    >
      <AppText
        style={[styles.label, destructive && styles.destructive, disabled && styles.disabled]}
      >
        {label}
      </AppText>
      {explained ? (
        <View style={styles.info}>
          <AppIcon name="info-outline" size={18} color={theme.textSecondary} />
        </View>
      ) : null}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    sheet: { paddingHorizontal: space.small, gap: space.small, flexShrink: 1 },
    panel: { flexShrink: 1 },
    menu: { flexGrow: 0, flexShrink: 1 },
    title: {
      paddingVertical: space.medium,
      paddingHorizontal: space.large,
      fontSize: 14,
      color: theme.textSecondary,
      textAlign: 'center',
    },
    row: {
      minHeight: 52,
      paddingVertical: space.small,
      paddingHorizontal: space.large,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
    },
    besideInfo: { paddingHorizontal: 44 },
    divided: { borderTopWidth: 1, borderTopColor: theme.divider },
    pressed: { backgroundColor: theme.divider },
    label: { fontSize: textSize.title, textAlign: 'center' },
    destructive: { color: theme.dangerText },
    disabled: { color: theme.textSecondary },
    cancel: { fontFamily: font.bold },
    info: { position: 'absolute', ...select({ left: 16 }, { right: 16 }) },
  });
