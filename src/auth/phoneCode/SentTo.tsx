import { StyleSheet, View } from 'react-native';
import { marginStart, row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import { AppText } from '../../ui/text/AppText';
import { TextLink } from '../page/TextLink';
import type { WizardContext } from './codeWizard';

/** Where the titles of a header stand beside its back button. */
const TITLE_INSET = 42;

/** The number that the code went to, and the way back when it is wrong. */
export function SentTo({ context }: { context: WizardContext }) {
  const { country, phoneNumber } = context.formData;
  return (
    <View style={[styles.row, { flexDirection: row() }, marginStart(TITLE_INSET)]}>
      <AppText style={styles.number}>{`${country?.code ?? ''} ${phoneNumber ?? ''}`}</AppText>
      <TextLink
        role="button"
        title={i18n.t('auth.verifyChangeNumber')}
        onPress={context.previousStep}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: space.medium,
  },
  // The plus sign stands before the number in both languages.
  number: { writingDirection: 'ltr' },
});
