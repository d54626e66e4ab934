import { View } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIcon } from './AppIcon';
import { AppImageRounded } from './AppImageRounded';

interface Props {
  uri?: string | null;
  size: number;
  color?: string;
}

/** A person's picture, or a sign for one. The name stands beside it. */
export function AppAvatar({ uri, size, color }: Props) {
  const { theme } = useActiveTheme();
  if (uri) return <AppImageRounded uri={uri} size={size} />;
  return (
    <View
      aria-hidden
      style={{
        width: size,
        height: size,
        borderRadius: size / 2,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: color ?? theme.accent,
      }}
    >
      <AppIcon name="person" size={size / 2} color={theme.onAccent} />
    </View>
  );
}
