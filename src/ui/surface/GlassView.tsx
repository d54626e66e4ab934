import { StyleSheet, View, type ViewProps } from 'react-native';
import { withAlpha } from '../../theme/color';
import { useActiveTheme } from '../../theme/ThemeProvider';

interface Props extends ViewProps {
  radius?: number;
  border?: boolean;
  /** Raised and opaque, for sheets and dialogs. */
  strong?: boolean;
}

export function GlassView({
  children,
  style,
  radius,
  border = true,
  strong = false,
  ...rest
}: Props) {
  const { theme } = useActiveTheme();
  return (
    <View
      {...rest}
      style={[
        styles.surface,
        // Not 0 by default: in a browser that would win over single corners given in `style`.
        radius !== undefined && { borderRadius: radius },
        border && { borderWidth: StyleSheet.hairlineWidth, borderColor: theme.glassBorder },
        style,
        {
          backgroundColor: strong
            ? withAlpha(theme.surfaceElevated, 0xff)
            : withAlpha(theme.surface, 0xfc),
        },
      ]}
    >
      <View style={[styles.highlight, theme.isDark ? styles.darkSheen : styles.lightSheen]} />
      <View style={[styles.edge, theme.isDark ? styles.darkEdge : styles.lightEdge]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  surface: { overflow: 'hidden' },
  highlight: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  lightSheen: {
    backgroundImage: 'linear-gradient(to bottom right, rgba(255,255,255,0.45), transparent)',
  },
  darkSheen: {
    backgroundImage: 'linear-gradient(to bottom right, rgba(255,255,255,0.10), transparent)',
  },
  edge: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: StyleSheet.hairlineWidth,
    pointerEvents: 'none',
  },
  lightEdge: { backgroundColor: 'rgba(255,255,255,0.7)' },
  darkEdge: { backgroundColor: 'rgba(255,255,255,0.16)' },
});
