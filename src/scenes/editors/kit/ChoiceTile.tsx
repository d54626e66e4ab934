import { StyleSheet, View } from 'react-native';
import { withAlpha } from '../../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { AppIcon, type IconFamily, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';

export interface Choice {
  label: string;
  icon?: IconName;
  iconType?: IconFamily;
  disabled?: boolean;
  accessibilityLabel?: string;
}

interface Props extends Choice {
  isChosen: boolean;
  /** How many stand side by side. */
  columns: number;
  onPress: () => void;
}

/** One of several: the others are beside it, in a radio group. */
export function ChoiceTile({
  label,
  icon,
  iconType,
  disabled,
  accessibilityLabel = label,
  isChosen,
  columns,
  onPress,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={[styles.cell, { width: `${100 / columns}%` }]}>
      <AppPressable
        role="radio"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ checked: isChosen }}
        disabled={disabled}
        onPress={onPress}
        style={[styles.tile, isChosen && styles.chosen, disabled && styles.disabled]}
      >
        {icon ? (
          <AppIcon
            name={icon}
            type={iconType}
            size={20}
            color={isChosen ? theme.accent : theme.textSecondary}
          />
        ) : null}
        <AppText style={[styles.label, isChosen && styles.chosenLabel]}>{label}</AppText>
      </AppPressable>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    cell: { padding: 3 },
    tile: {
      flexGrow: 1,
      minHeight: touchSize + space.small,
      padding: space.small,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.tiny,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.medium,
      backgroundColor: theme.surface,
    },
    chosen: { borderColor: theme.accent, backgroundColor: withAlpha(theme.accent, 0x1a) },
    disabled: { opacity: 0.45 },
    label: { fontSize: textSize.note, lineHeight: 20, textAlign: 'center' },
    chosenLabel: { fontFamily: font.bold, color: theme.accent },
  });
