import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../accessibility/groupProps';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';
import { AppPressable } from './AppPressable';

export interface SegmentOption<Value> {
  /** Values differ in their text, too: 1 and "1" cannot stand side by side. */
  value: Value;
  label: string;
  icon?: IconName;
  disabled?: boolean;
  accessibilityLabel?: string;
}

interface Props<Value> {
  options: readonly SegmentOption<Value>[];
  value?: Value | null;
  /** Also called for the segment that is chosen already. */
  onChange: (value: Value) => void;
  disabled?: boolean;
  /** Lets long labels take more than two lines. */
  wrapLabels?: boolean;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
}

export function AppSegmented<Value extends string | number | boolean>({
  options,
  value,
  onChange,
  disabled = false,
  wrapLabels = false,
  style,
  accessibilityLabel,
}: Props<Value>) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View
      {...groupProps('radiogroup', accessibilityLabel || i18n.t('accessibility.chooseOption'))}
      aria-disabled={disabled}
      style={[styles.group, style]}
    >
      {options.map((option) => (
        <Segment
          key={String(option.value)}
          option={{ ...option, disabled: disabled || option.disabled }}
          selected={option.value === value}
          wrap={wrapLabels}
          onPress={() => onChange(option.value)}
        />
      ))}
    </View>
  );
}

interface SegmentProps {
  option: SegmentOption<unknown>;
  selected: boolean;
  wrap: boolean;
  onPress: () => void;
}

function Segment({ option, selected, wrap, onPress }: SegmentProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const color = selected ? theme.onAccent : theme.textSecondary;
  return (
    <AppPressable
      role="radio"
      accessibilityLabel={option.accessibilityLabel || option.label}
      accessibilityState={{ checked: selected }}
      disabled={option.disabled}
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={[
        styles.segment,
        large && styles.asWideAsItsWords,
        selected && styles.selected,
        option.disabled && styles.disabled,
      ]}
    >
      {option.icon ? <AppIcon name={option.icon} size={16} color={color} /> : null}
      <AppText numberOfLines={wrap || large ? undefined : 2} style={[styles.label, { color }]}>
        {option.label}
      </AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    group: {
      flexDirection: row(),
      flexWrap: 'wrap',
      borderRadius: 10,
      backgroundColor: theme.background,
    },
    segment: {
      flex: 1,
      minHeight: touchSize,
      paddingHorizontal: space.small,
      paddingVertical: space.tiny,
      borderRadius: 10,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
    },
    // What has no place beside the others goes to the next line.
    asWideAsItsWords: { flexBasis: 'auto' },
    selected: { backgroundColor: theme.accent },
    disabled: { opacity: 0.55 },
    pressed: { opacity: 0.7 },
    label: { flexShrink: 1, fontSize: textSize.note, textAlign: 'center' },
  });
