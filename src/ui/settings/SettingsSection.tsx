import { Children, Fragment, type ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { textStart } from '../../i18n/direction';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../text/AppText';

interface Props {
  title?: string;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** The style of the card around the rows. */
  contentStyle?: StyleProp<ViewStyle>;
}

/** Rows that belong together, with a line between them. */
export function SettingsSection({ title, children, style, contentStyle }: Props) {
  const styles = useThemedStyles(makeStyles);
  // Rows that are absent must leave no line behind.
  const rows = Children.toArray(children);
  if (rows.length === 0) return null;
  return (
    <View style={[styles.section, style]}>
      {title ? (
        <AppText role="heading" aria-level={2} style={styles.title}>
          {title}
        </AppText>
      ) : null}
      <View style={[styles.card, contentStyle]}>
        {rows.map((child, position) => (
          <Fragment key={position}>
            {position > 0 ? <View style={styles.divider} /> : null}
            {child}
          </Fragment>
        ))}
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    section: { width: '100%', gap: space.small },
    title: {
      paddingHorizontal: space.tiny,
      fontFamily: font.bold,
      fontSize: textSize.note,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
    card: {
      overflow: 'hidden',
      borderRadius: radius.large,
      borderWidth: 1,
      borderColor: theme.border,
      backgroundColor: theme.surface,
    },
    divider: { height: 1, marginHorizontal: 14, backgroundColor: theme.divider },
  });
