import { Linking, StyleSheet, View } from 'react-native';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { useStore } from '../../core/shapes/useStore';
import { row, select, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PageColumn } from '../../ui/surface/PageColumn';
import { AppIcon } from '../../ui/text/AppIcon';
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
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const content = (
    <>
      <View style={styles.badge}>
        <AppIcon name={icon} type="MaterialCommunityIcons" size={18} color={theme.accent} />
      </View>
      <View style={styles.texts}>
        {label ? <AppText style={styles.label}>{label}</AppText> : null}
        <AppText numberOfLines={4} style={[styles.value, !address && styles.plain]}>
          {value}
        </AppText>
      </View>
    </>
  );
  if (!address) return <View style={styles.row}>{content}</View>;
  return (
    <AppPressable
      role="link"
      insetFocus
      accessibilityLabel={[label, value].filter(Boolean).join(', ')}
      // Without an app for it nothing opens.
      onPress={() => void Linking.openURL(address).catch(() => undefined)}
      pressedStyle={styles.pressed}
      style={styles.row}
    >
      {content}
      <AppIcon
        name={select('chevron-left', 'chevron-right')}
        size={22}
        color={theme.textSecondary}
      />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      minHeight: 56,
      paddingHorizontal: 14,
      paddingVertical: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    pressed: { backgroundColor: theme.divider },
    badge: {
      width: 34,
      height: 34,
      borderRadius: 10,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: withAlpha(theme.accent, 0x1a),
    },
    texts: { flex: 1 },
    label: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    value: { textAlign: textStart() },
    plain: { color: theme.textSecondary },
  });
