/*
 * Builds the check field for the agreement, with two links inside its sentence. The rules open
 * outside the app, at an address from the configuration, while the privacy text is a screen of the
 * app. Whether the box is ticked belongs to the surrounding form, under the given name.
 */
import { useNavigation } from '@react-navigation/native';
import { Linking, StyleSheet } from 'react-native';
import { appConfig } from '../../core/config/appConfig';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { routes } from '../../core/routes';
import { i18n } from '../../i18n/i18n';
import { textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { controlKeys } from '../../ui/accessibility/controlKeys';
import { showAppMessage } from '../../ui/dialogs/flash';
import { AppCheckField } from '../../ui/form/AppCheckField';
import { AppText } from '../../ui/text/AppText';

function openRules() {
  // Read at each press, so a configuration that arrived later counts. An empty address falls back
  // to the built-in one as well.
  const address = runtimeConfig.getSnapshot().policies || appConfig.websiteUrlAgreement;
  // Opening rejects when the phone cannot handle the address, and the person then sees a message.
  Linking.openURL(address).catch(() =>
    showAppMessage({ message: i18n.t('error.badRequest'), type: 'danger' }),
  );
}

/** One sentence with the two texts to read in it. */
export function AgreementField({ name }: { name: string }) {
  const navigation = useNavigation();
  // The names follow the order of the texts, which is also their order in the sentence.
  const [before, rules, privacy, after] = [
    i18n.t('auth.agreement'),
    i18n.t('auth.rules'),
    i18n.t('auth.privacy'),
    i18n.t('auth.agreementOf'),
  ];
  // The label repeats the sentence as one plain string; trimming drops the space left over when
  // the last text is empty.
  return (
    <AppCheckField
      name={name}
      accessibilityLabel={`${before} ${rules} - ${privacy} ${after}`.trim()}
      title={
        <>
          {`${before} `}
          <LinkInText title={rules} onPress={openRules} />
          {' - '}
          <LinkInText title={privacy} onPress={() => navigation.navigate(routes.PRIVACY)} />
          {` ${after}`}
        </>
      }
    />
  );
}

/** A part of a sentence, so no box of its own as a pressable would be. */
function LinkInText({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppText {...controlKeys('link')} role="link" style={styles.link} onPress={onPress}>
      {title}
    </AppText>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    link: { fontSize: textSize.note, color: theme.accent, textDecorationLine: 'underline' },
  });
