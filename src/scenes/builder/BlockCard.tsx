import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { textTone, withAlpha } from '../../theme/color';
import { elevation, font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';

interface Props {
  title: string;
  subtitle: string;
  accent: string;
  /** Shown while there is nothing else. */
  emptyText: string;
  addLabel: string;
  onAdd: () => void;
  disabled: boolean;
  children: readonly ReactNode[];
}

/** One half of a scene: what starts it, or what it does. */
export function BlockCard({
  title,
  subtitle,
  accent,
  emptyText,
  addLabel,
  onAdd,
  disabled,
  children,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = textTone(theme.surface, accent);
  return (
    <View style={styles.card}>
      <View>
        <AppText role="heading" aria-level={2} style={styles.title}>
          {title}
        </AppText>
        <AppText style={styles.subtitle}>{subtitle}</AppText>
      </View>
      {children.length ? children : <AppText style={styles.empty}>{emptyText}</AppText>}
      <AppPressable
        accessibilityLabel={addLabel}
        disabled={disabled}
        onPress={onAdd}
        focusColor={accent}
        style={[styles.add, { backgroundColor: withAlpha(accent, 0x1a) }]}
      >
        <AppIcon name="add" size={22} color={label} />
        <AppText style={[styles.addLabel, { color: label }]}>{addLabel}</AppText>
      </AppPressable>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      width: '100%',
      padding: space.medium,
      gap: space.medium,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    title: { fontSize: textSize.title, lineHeight: 26, fontFamily: font.bold },
    subtitle: { fontSize: textSize.note, lineHeight: 20, color: theme.textSecondary },
    empty: { fontSize: textSize.note, color: theme.textSecondary, textAlign: 'center' },
    add: {
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.small,
      borderRadius: radius.medium,
    },
    addLabel: { fontFamily: font.bold },
  });
