import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { withAlpha } from '../../../theme/color';
import { font, radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppText } from '../../../ui/text/AppText';

interface Props {
  title: string;
  description?: string;
  /** Something in the section was changed and not saved. */
  dirty?: boolean;
}

export function SectionHeader({ title, description, dirty = false }: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.header}>
      <View style={styles.texts}>
        <AppText role="heading" aria-level={3} style={styles.title}>
          {title}
        </AppText>
        {description ? <AppText style={styles.description}>{description}</AppText> : null}
      </View>
      {dirty ? <AppText style={styles.badge}>{i18n.t('doorbell.unsaved')}</AppText> : null}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: { flexDirection: row(), alignItems: 'center', gap: space.small },
    texts: { flex: 1 },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    description: {
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
    badge: {
      paddingHorizontal: space.small,
      borderRadius: radius.small,
      fontSize: textSize.tiny,
      color: theme.warningText,
      backgroundColor: withAlpha(theme.warning, 0x1f),
    },
  });
