import { StyleSheet, View } from 'react-native';
import type { ResourceId } from '../../../core/model/types';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { withAlpha } from '../../../theme/color';
import { font, radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppIconButton } from '../../../ui/buttons/AppIconButton';
import { AppAlert2B } from '../../../ui/dialogs/alerts';
import { AppIcon, type AppIconProps } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { lastOnlineText } from './lastOnline';

export interface LoginSession {
  pk: ResourceId;
  platform?: string;
  device_name?: string;
  is_online?: boolean;
  app_version?: string | null;
  last_online?: string;
}

type Glyph = Pick<AppIconProps, 'name' | 'type'>;
const OTHER: Glyph = { name: 'cube', type: 'Ionicons' };
const PLATFORMS = new Map<unknown, Glyph>([
  ['ios', { name: 'apple', type: 'MaterialCommunityIcons' }],
  ['android', { name: 'android', type: 'MaterialCommunityIcons' }],
  ['web', { name: 'logo-pwa', type: 'Ionicons' }],
]);

interface Props {
  session: LoginSession;
  handleDelete: (pk: ResourceId) => void;
  /** One is being deleted: all wait. */
  mutationPending?: boolean;
}

export function AccountSessionItem({ session, handleDelete, mutationPending = false }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { pk, platform, device_name, is_online: isOnline, app_version, last_online } = session;
  const color = isOnline ? theme.accent : theme.offline;
  const isFixed = isOnline === true || mutationPending;
  return (
    <View style={styles.card}>
      <View style={[styles.badge, { backgroundColor: withAlpha(color, 0x1a) }]}>
        <AppIcon {...(PLATFORMS.get(platform) ?? OTHER)} size={22} color={color} />
      </View>
      <View style={styles.texts}>
        <View style={styles.line}>
          <AppText numberOfLines={1} style={styles.name}>
            {device_name || '—'}
          </AppText>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <AppText style={[styles.small, { color }]}>
            {i18n.t(isOnline ? 'public.online' : 'public.offline')}
          </AppText>
        </View>
        <AppText style={styles.small}>{`${i18n.t('app.version')}${app_version ?? '-'}`}</AppText>
        <AppText style={styles.small}>
          {`${i18n.t('app.lastOnline')}: ${lastOnlineText(last_online)}`}
        </AppText>
      </View>
      <AppIconButton
        name="delete-outline"
        size={20}
        color={isFixed ? theme.textSecondary : theme.danger}
        disabled={isOnline}
        accessibilityLabel={`${i18n.t('public.delete')} ${device_name ?? ''}`.trim()}
        busy={mutationPending}
        onPress={() =>
          void AppAlert2B(
            i18n.t('confirm.deleteSessionTitle'),
            i18n.t('confirm.deleteSession'),
            () => handleDelete(pk),
          )
        }
      />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      padding: 14,
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: space.medium,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    badge: {
      width: 44,
      height: 44,
      borderRadius: radius.medium,
      alignItems: 'center',
      justifyContent: 'center',
    },
    // Texts that get less room than this beside the picture go below it.
    texts: { flex: 1, minWidth: 120, gap: space.hair },
    line: { flexDirection: row(), flexWrap: 'wrap', alignItems: 'center', gap: space.small },
    name: {
      flexShrink: 1,
      fontFamily: font.bold,
      fontSize: textSize.body,
      textAlign: textStart(),
    },
    dot: { width: 6, height: 6, borderRadius: 3 },
    small: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
