import { Linking, StyleSheet } from 'react-native';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { useStore } from '../../core/shapes/useStore';
import { textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { SettingsRow } from '../../ui/settings/SettingsRow';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PageColumn } from '../../ui/surface/PageColumn';
import { AppText } from '../../ui/text/AppText';
import { type SupportRow, supportSections } from './supportContacts';

export function SupportContact() {
  const company = useStore(runtimeConfig);
  return (
    <AppScreen>
      <AppHeader back title={i18n.t('account.supportContact')} />
      <PageColumn>
        {supportSections(company).map(({ title, rows }) => (
          <SettingsSection key={title} title={i18n.t(title)}>
            {rows.map(({ key, ...contact }) => (
              <SupportContactRow key={key} {...contact} />
            ))}
          </SettingsSection>
        ))}
      </PageColumn>
    </AppScreen>
  );
}

function SupportContactRow({ icon, label, value, address }: Omit<SupportRow, 'key'>) {
  const styles = useThemedStyles(makeStyles);
  return (
    <SettingsRow
      icon={icon}
      iconType="MaterialCommunityIcons"
      role="link"
      accessibilityLabel={[label, value].filter(Boolean).join(', ')}
      // Without an app for it nothing opens.
      onPress={address ? () => void Linking.openURL(address).catch(() => undefined) : undefined}
    >
      {label ? <AppText style={styles.label}>{label}</AppText> : null}
      <AppText numberOfLines={4} style={[styles.value, !address && styles.plain]}>
        {value}
      </AppText>
    </SettingsRow>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    label: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    value: { textAlign: textStart() },
    plain: { color: theme.textSecondary },
  });
