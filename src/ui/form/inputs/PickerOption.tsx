import { StyleSheet, View } from 'react-native';
import { row } from '../../../i18n/direction';
import { space } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../buttons/AppPressable';
import { AppIcon } from '../../text/AppIcon';
import { AppImageRounded } from '../../text/AppImageRounded';
import { AppText } from '../../text/AppText';
import { isMaterialIcon } from '../../text/iconFamilies';
import { ROW_HEIGHT } from './pickerOptions';

interface Props {
  text: string;
  iconName?: string;
  imageAddress?: string;
  selected: boolean;
  onPress: () => void;
}

export function PickerOption({ text, iconName, imageAddress, selected, onPress }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      role="radio"
      accessibilityLabel={text}
      accessibilityState={{ checked: selected }}
      onPress={onPress}
      insetFocus
      style={styles.row}
      pressedStyle={styles.pressed}
    >
      {iconName && isMaterialIcon(iconName) ? (
        <AppIcon name={iconName} size={42} color={theme.textPrimary} border />
      ) : imageAddress ? (
        <AppImageRounded uri={imageAddress} size={42} />
      ) : null}
      <AppText style={[styles.text, selected && styles.selected]}>{text}</AppText>
      <View style={styles.tick}>
        {selected ? <AppIcon name="check" size={20} color={theme.accent} /> : null}
      </View>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      flexDirection: row(),
      alignItems: 'center',
      gap: 10,
      minHeight: ROW_HEIGHT,
      paddingHorizontal: space.medium,
    },
    pressed: { backgroundColor: theme.divider },
    // A long word wraps instead of pushing out what stands beside it.
    text: { flex: 1, minWidth: 0, paddingVertical: space.small },
    selected: { color: theme.accent },
    tick: { width: 20 },
  });
