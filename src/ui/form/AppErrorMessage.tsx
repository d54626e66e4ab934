import { StyleSheet, type StyleProp, type TextStyle } from 'react-native';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../accessibility/useAnnouncement';
import { AppText } from '../text/AppText';

interface Props {
  error?: string | null;
  visible?: boolean;
  id?: string;
  style?: StyleProp<TextStyle>;
}

/** A screen reader reads it out as soon as it shows. */
export function AppErrorMessage({ error, visible = false, id, style }: Props) {
  const styles = useThemedStyles(makeStyles);
  useAnnouncement(visible ? error : null);
  if (!visible || !error) return null;
  return (
    <AppText id={id} role="alert" style={[styles.message, style]}>
      {error}
    </AppText>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    message: {
      alignSelf: 'stretch',
      marginTop: -6,
      paddingHorizontal: 14,
      paddingBottom: 4,
      color: theme.dangerText,
      fontSize: 12,
      lineHeight: 18,
    },
  });
