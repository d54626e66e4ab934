import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppAvatar } from '../../ui/text/AppAvatar';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';

export interface UserInfo {
  first_name?: string;
  last_name?: string;
  phone_number?: string;
  profile_pic?: string | null;
}

interface Props {
  user: UserInfo;
  /** Without it the card cannot be pressed. */
  onEdit?: () => void;
}

/** Who is signed in. */
export function AccountProfileHero({ user, onEdit }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { first_name = '', last_name = '', phone_number, profile_pic } = user;
  const name = `${first_name} ${last_name}`.trim() || i18n.t('account.profile');
  const content = (
    <>
      <AppAvatar uri={profile_pic} size={72} />
      <View style={styles.texts}>
        <AppText numberOfLines={2} style={styles.name}>
          {name}
        </AppText>
        {phone_number ? (
          <AppText numberOfLines={1} style={styles.phone}>
            {phone_number}
          </AppText>
        ) : null}
      </View>
    </>
  );
  if (!onEdit) return <View style={styles.hero}>{content}</View>;
  return (
    <AppPressable
      // Without a label of its own it is read out with all that stands in it.
      accessibilityLabel=""
      accessibilityHint={i18n.t('account.profileEdit')}
      onPress={onEdit}
      pressedStyle={styles.pressed}
      style={styles.hero}
    >
      {content}
      <AppIcon name="edit" size={20} color={theme.accent} />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    hero: {
      width: '100%',
      padding: space.large,
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: space.large,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    pressed: { backgroundColor: theme.divider },
    // Texts that get less room than this beside the picture go below it.
    texts: { flex: 1, minWidth: 90, gap: space.hair },
    name: { fontFamily: font.bold, fontSize: textSize.title, textAlign: textStart() },
    phone: { color: theme.textSecondary, textAlign: textStart() },
  });
