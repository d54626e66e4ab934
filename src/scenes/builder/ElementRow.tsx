import { StyleSheet, View } from 'react-native';
import { alignEnd, row, select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';

export interface ElementRowProps {
  icon: IconName;
  iconType?: IconFamily;
  accent: string;
  title: string;
  /** Where it is, when the title does not say so. */
  place?: string;
  /** What happens. */
  text: string;
  /** Someone has to see to it. */
  hasWarning?: boolean;
  /** Absent when it can only be removed. */
  onPress?: () => void;
  onRemove: () => void;
  disabled: boolean;
}

/** One trigger or action of a scene. */
export function ElementRow({
  icon,
  iconType,
  accent,
  title,
  place,
  text,
  hasWarning = false,
  onPress,
  onRemove,
  disabled,
}: ElementRowProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const tint = hasWarning ? theme.warning : accent;
  // Large text takes the whole width of the row, with the button below it.
  const large = useLargeText();
  return (
    <View style={[styles.row, large && styles.column, { backgroundColor: withAlpha(tint, 0x10) }]}>
      <AppPressable
        // Without a label of its own the row is read out with all that stands in it.
        accessibilityLabel=""
        disabled={disabled || !onPress}
        onPress={onPress}
        insetFocus
        style={[styles.main, large && styles.wide]}
      >
        {large ? null : (
          <View style={[styles.icon, { backgroundColor: withAlpha(tint, 0x20) }]}>
            <AppIcon name={icon} type={iconType} size={22} color={tint} />
          </View>
        )}
        <View style={styles.texts}>
          <AppText style={styles.title}>{title}</AppText>
          {place ? <AppText style={styles.place}>{place}</AppText> : null}
          <AppText style={[styles.text, hasWarning && { color: theme.warningText }]}>
            {text}
          </AppText>
        </View>
        {onPress && !large ? (
          <AppIcon name={select('chevron-left', 'chevron-right')} size={20} />
        ) : null}
      </AppPressable>
      <AppPressable
        accessibilityLabel={`${i18n.t('public.delete')}: ${title}`}
        disabled={disabled}
        onPress={onRemove}
        style={styles.remove}
      >
        <AppIcon name="close" size={18} />
      </AppPressable>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: { flexDirection: row(), alignItems: 'center', borderRadius: radius.medium },
    column: { flexDirection: 'column', alignItems: alignEnd() },
    wide: { flexBasis: 'auto', width: '100%' },
    main: {
      flex: 1,
      minHeight: 68,
      padding: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderRadius: radius.medium,
    },
    icon: {
      width: 42,
      height: 42,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
    },
    texts: { flex: 1 },
    title: { lineHeight: 24, fontFamily: font.bold },
    place: { fontSize: textSize.small, lineHeight: 18, color: theme.textSecondary },
    text: { fontSize: textSize.note, lineHeight: 20, color: theme.textPrimary },
    remove: {
      width: touchSize,
      height: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: touchSize / 2,
    },
  });
