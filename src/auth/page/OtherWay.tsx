/*
 * Sets a question and a link side by side, centred in a row that follows the reading direction and
 * wraps when both do not fit on one line. It holds no state: a press goes straight to the caller.
 */
import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../../ui/text/AppText';
import { TextLink } from './TextLink';

interface Props {
  question: string;
  answer: string;
  /**
   * Decides where the link leads; nothing is navigated from here.
   */
  onPress: () => void;
}

/** Under a form, for those who came to the wrong one. */
export function OtherWay({ question, answer, onPress }: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.row}>
      <AppText style={styles.question}>{question}</AppText>
      <TextLink title={answer} onPress={onPress} />
    </View>
  );
}

/**
 * The direction is asked for when the styles are made, not when the module loads.
 */
const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'center',
      columnGap: space.small,
      marginTop: 18,
    },
    question: { fontSize: textSize.note, color: theme.textSecondary },
  });
