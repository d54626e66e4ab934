import { useState } from 'react';
import {
  StyleSheet,
  View,
  type DimensionValue,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { withAlpha } from '../../theme/color';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppImage } from '../../ui/text/AppImage';

interface Props {
  uri: string;
  /** How much of the frame the picture may take. */
  size?: DimensionValue;
  style?: StyleProp<ViewStyle>;
}

/** A picture shown whole on a tinted ground, or a sign in its place when there is none. */
export function CataloguePicture({ uri, size = '75%', style }: Props) {
  const { theme } = useActiveTheme();
  const [broken, setBroken] = useState('');
  return (
    <View style={[styles.frame, { backgroundColor: withAlpha(theme.accent, 0x10) }, style]}>
      {uri && uri !== broken ? (
        <AppImage
          source={{ uri }}
          contentFit="contain"
          onError={() => setBroken(uri)}
          style={{ width: size, height: size }}
        />
      ) : (
        <AppIcon
          name="package-variant-closed"
          type="MaterialCommunityIcons"
          size={32}
          color={theme.accent}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
