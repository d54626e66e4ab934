import { StyleSheet, View } from 'react-native';
import type { FamilySummary } from '../core/model/types';
import { withAlpha } from '../theme/color';
import { useActiveTheme } from '../theme/ThemeProvider';
import { AppIcon } from '../ui/text/AppIcon';
import { AppImageRounded } from '../ui/text/AppImageRounded';
import { isMaterialIcon } from '../ui/text/iconFamilies';

interface Props {
  family: Pick<FamilySummary, 'family_pic' | 'icon_name'> | null;
  size: number;
}

/** The home's own picture, or else its icon. */
export function FamilyPicture({ family, size }: Props) {
  const { theme } = useActiveTheme();
  if (family?.family_pic) return <AppImageRounded uri={family.family_pic} size={size} />;
  const name = family?.icon_name ?? '';
  return (
    <View
      style={[
        styles.tile,
        {
          width: size,
          height: size,
          borderRadius: size / 2,
          backgroundColor: withAlpha(theme.accent, 0x16),
        },
      ]}
    >
      <AppIcon
        name={isMaterialIcon(name) ? name : 'home'}
        size={size * 0.55}
        color={theme.accent}
      />
    </View>
  );
}

const styles = StyleSheet.create({ tile: { alignItems: 'center', justifyContent: 'center' } });
