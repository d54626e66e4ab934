import { StyleSheet, View } from 'react-native';
import { row, select, textStart } from '../../../i18n/direction';
import { font, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { AppAvatar } from '../../../ui/text/AppAvatar';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { useLargeText } from '../../../ui/text/useLargeText';
import { type Member, nameOf, type Owner, roleOf } from './memberRecords';

interface Props {
  record: Owner | Member;
  /** Without it nobody can press the row. */
  onPress?: () => void;
}

export function MemberCard({ record, onPress }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const isOwner = !('is_admin' in record);
  const person = record.user ?? record;
  const role = roleOf(record);
  const name = nameOf(person) || role;
  const content = (
    <>
      {large ? null : (
        <AppAvatar
          uri={'profile_pic' in person ? person.profile_pic : null}
          size={44}
          color={isOwner ? theme.accent : theme.textSecondary}
        />
      )}
      <View style={styles.texts}>
        <AppText numberOfLines={large ? undefined : 1} style={styles.name}>
          {name}
        </AppText>
        <AppText style={styles.role}>{role}</AppText>
      </View>
      {onPress ? (
        <AppIcon
          name={select('chevron-left', 'chevron-right')}
          size={22}
          color={theme.textSecondary}
        />
      ) : null}
      {isOwner ? <AppIcon name="verified-user" size={22} color={theme.accent} /> : null}
    </>
  );
  const label = `${name}, ${role}`;
  if (!onPress) {
    return (
      <View accessible accessibilityLabel={label} style={styles.row}>
        {content}
      </View>
    );
  }
  return (
    <AppPressable
      accessibilityLabel={label}
      insetFocus
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={styles.row}
    >
      {content}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      minHeight: 68,
      paddingHorizontal: 14,
      paddingVertical: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    pressed: { backgroundColor: theme.divider },
    texts: { flex: 1 },
    name: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    role: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
