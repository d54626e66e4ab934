import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { textSize, touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppText } from '../../ui/text/AppText';

interface Props {
  title: string;
  onPress: () => void;
  /** A link leads to another screen; a button does something here. */
  role?: 'link' | 'button';
  quiet?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function TextLink({ title, onPress, role = 'link', quiet = false, style }: Props) {
  const { theme } = useActiveTheme();
  return (
    <AppPressable
      role={role}
      accessibilityLabel={title}
      hitSlop={8}
      onPress={onPress}
      style={[styles.link, style]}
    >
      <AppText style={[styles.text, { color: quiet ? theme.textSecondary : theme.accent }]}>
        {title}
      </AppText>
    </AppPressable>
  );
}

const styles = StyleSheet.create({
  link: {
    minHeight: touchSize,
    justifyContent: 'center',
    // Room for the focus ring, beside words that stay on the margin.
    paddingHorizontal: 6,
    marginHorizontal: -6,
    borderRadius: 8,
  },
  text: { fontSize: textSize.note },
});
