import { StyleSheet, View } from 'react-native';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';

interface Props {
  /** An icon of the MaterialCommunityIcons. */
  iconName?: IconName;
  title?: string;
  hint?: string;
}

export function ProductsEmptyState({ iconName = 'shape-outline', title, hint }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.column}>
      <View style={styles.tile}>
        <AppIcon name={iconName} type="MaterialCommunityIcons" size={36} color={theme.accent} />
      </View>
      {title ? <AppText style={styles.title}>{title}</AppText> : null}
      {hint ? <AppText style={styles.hint}>{hint}</AppText> : null}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    column: { paddingHorizontal: space.huge, paddingVertical: 48, alignItems: 'center' },
    tile: {
      width: 76,
      height: 76,
      marginBottom: space.large,
      borderRadius: radius.sheet,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: withAlpha(theme.accent, 0x12),
    },
    title: { fontSize: textSize.body, fontFamily: font.bold, textAlign: 'center' },
    hint: {
      marginTop: space.tiny,
      fontSize: textSize.small,
      lineHeight: 20,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
