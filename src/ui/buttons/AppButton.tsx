import { StyleSheet, View } from 'react-native';
import { textSize as sizes, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../text/AppText';
import { AppButtonSpinner } from './AppButtonSpinner';
import { AppGradientView } from './AppGradientView';
import { AppPressable, type AppPressableProps } from './AppPressable';

export interface AppButtonProps extends Omit<AppPressableProps, 'accessibilityLabel' | 'children'> {
  title: string;
  color?: string;
  loading?: boolean;
  textSize?: number;
  /** For a title that says too little without its surroundings. */
  accessibilityLabel?: string;
}

export function AppButton({
  title,
  color,
  disabled = false,
  loading = false,
  style,
  textSize = sizes.title,
  accessibilityLabel = title,
  ...rest
}: AppButtonProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      {...rest}
      accessibilityLabel={accessibilityLabel}
      purpose={title}
      busy={loading}
      disabled={disabled}
      style={[styles.button, { backgroundColor: color ?? theme.accent }, style]}
    >
      <AppGradientView style={styles.content}>
        <AppText style={[styles.title, { fontSize: textSize }, loading && styles.hidden]}>
          {title}
        </AppText>
      </AppGradientView>
      {loading ? (
        <View style={styles.cover}>
          <AppButtonSpinner />
        </View>
      ) : null}
      {disabled && !loading ? <View style={[styles.cover, styles.veil]} /> : null}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    button: {
      width: '100%',
      minHeight: touchSize,
      marginVertical: 10,
      borderRadius: 10,
      overflow: 'hidden',
    },
    content: { flexGrow: 1, minHeight: touchSize, padding: 10 },
    title: { color: theme.onAccent, textAlign: 'center' },
    hidden: { opacity: 0 },
    cover: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
    veil: { backgroundColor: theme.background, opacity: 0.4 },
  });
