import { ActivityIndicator, View } from 'react-native';
import { withAlpha } from '../../theme/color';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';

interface Props {
  icon?: IconName;
  iconType: IconFamily;
  active: boolean;
  pending: boolean;
  failed: boolean;
  size: number;
  /** Side of the square behind it. */
  box: number;
}

/** Tells how a control stands: a running and a failed command show in place of its own icon. */
export function TileIcon({ icon, iconType, active, pending, failed, size, box }: Props) {
  const { theme } = useActiveTheme();
  // On a lit tile a failure needs a ground of its own to be seen.
  const ground = failed ? theme.surface : withAlpha(theme.onAccent, 0x2e);
  const backgroundColor = active ? ground : 'transparent';
  const place = { width: box, height: box, borderRadius: box / 3, backgroundColor };
  return (
    <View style={[{ alignItems: 'center', justifyContent: 'center' }, place]}>
      {pending ? (
        <View aria-hidden>
          <ActivityIndicator size={size - 2} color={active ? theme.onAccent : theme.accent} />
        </View>
      ) : (
        <Glyph {...{ icon, iconType, active, failed, size }} />
      )}
    </View>
  );
}

function Glyph({
  icon,
  iconType,
  active,
  failed,
  size,
}: Pick<Props, 'icon' | 'iconType' | 'active' | 'failed' | 'size'>) {
  const { theme } = useActiveTheme();
  if (failed) {
    return (
      <AppIcon
        name="alert-circle-outline"
        type="MaterialCommunityIcons"
        size={size}
        color={theme.danger}
      />
    );
  }
  const color = active ? theme.onAccent : theme.textSecondary;
  return icon ? <AppIcon name={icon} type={iconType} size={size} color={color} /> : null;
}
