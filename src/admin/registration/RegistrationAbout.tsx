import { type RouteProp, useRoute } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDevice } from '../../core/family/useLiveHome';
import type { Registration } from '../../core/model/types';
import type { RouteParams } from '../../core/routes';
import { alignStart, row, textEnd, textStart } from '../../i18n/direction';
import { countText } from '../../i18n/countText';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import { textTone, withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { dayOfDate } from '../../ui/datetime/calendars';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { useAsOfText } from '../../ui/state/useAsOfText';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PageColumn } from '../../ui/surface/PageColumn';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppImage } from '../../ui/text/AppImage';
import { AppText } from '../../ui/text/AppText';
import { jalaliDate, warrantyOf } from './warranty';

/** What is known about one installed device. */
export function RegistrationAbout() {
  const { registrationPK } = useRoute<RouteProp<RouteParams, 'RegistrationAbout'>>().params;
  const registration = useDevice(registrationPK);
  const asOf = useAsOfText();
  const [today] = useState(() => dayOfDate(new Date()));
  if (!registration) return null;
  const { device, family, zone } = registration;
  const warranty = warrantyOf(device, today);
  return (
    <AppScreen>
      <AppHeader back title={i18n.t('home.deviceAbout')} subtitle={asOf} />
      <PageColumn>
        <Hero registration={registration} />
        <Section
          title="sectionLocation"
          rows={[
            ['family', family?.name],
            ['zone', zone?.name],
          ]}
        />
        <Section
          title="sectionWarranty"
          rows={[
            ['warantyStertDate', warranty && jalaliDate(warranty.start)],
            ['warantyEndDate', warranty && jalaliDate(warranty.end)],
          ]}
        >
          {warranty ? <WarrantyPill {...warranty} /> : null}
        </Section>
        <Section
          title="sectionNetwork"
          rows={[['signalPower', device.rssi == null ? null : `${device.rssi}%`]]}
        />
        <Section
          title="sectionHardware"
          rows={[
            ['part_number', device.part_number],
            ['numberOfChannels', Array.isArray(device.channels) ? device.channels.length : null],
            ['version', device.firmware?.version],
          ]}
        />
        <Section
          title="sectionIdentifiers"
          rows={[
            ['id', device.device_id],
            ['macAddress', device.mac_address],
          ]}
        />
      </PageColumn>
    </AppScreen>
  );
}

function Hero({ registration: { name, device } }: { registration: Registration }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const picture = device.product?.product_pic;
  const isOnline = Boolean(device.is_online);
  return (
    <View style={styles.hero}>
      <View style={styles.picture}>
        {picture ? (
          <AppImage source={{ uri: picture }} contentFit="contain" style={styles.image} />
        ) : (
          <AppIcon name="memory" size={40} color={theme.textSecondary} />
        )}
      </View>
      <View style={styles.texts}>
        <AppText numberOfLines={3} style={styles.name}>
          {name}
        </AppText>
        <AppText numberOfLines={2} style={styles.label}>
          {device.product?.name || '-'}
        </AppText>
        <Pill
          tint={isOnline ? theme.success : theme.offline}
          text={i18n.t(isOnline ? 'public.online' : 'public.offline')}
        />
      </View>
    </View>
  );
}

function WarrantyPill({ isValid, monthsLeft }: { isValid: boolean; monthsLeft: number }) {
  const { theme } = useActiveTheme();
  if (!isValid) {
    return <Pill tint={theme.warning} text={i18n.t('home.registration.about.outOfWarranty')} />;
  }
  const text = joinParts(
    i18n.t('home.registration.about.inWarranty'),
    monthsLeft > 0 && countText('home.registration.about.warrantyMonthsLeft', monthsLeft),
  );
  return <Pill tint={theme.accent} text={text} />;
}

function Pill({ tint, text }: { tint: string; text: string }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={[styles.pill, { backgroundColor: withAlpha(tint, 0x1a) }]}>
      <AppText style={[styles.pillText, { color: textTone(theme.surface, tint) }]}>{text}</AppText>
    </View>
  );
}

type AboutKey =
  Extract<
    PlainTextKey,
    `home.registration.about.${string}`
  > extends `home.registration.about.${infer Key}`
    ? Key
    : never;

interface SectionProps {
  title: AboutKey;
  rows: readonly [AboutKey, string | number | null | undefined][];
  children?: ReactNode;
}

function Section({ title, rows, children }: SectionProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <SettingsSection title={i18n.t(`home.registration.about.${title}`)}>
      {rows.map(([label, value]) => (
        <View key={label} style={styles.row}>
          <AppText style={styles.label}>{i18n.t(`home.registration.about.${label}`)}</AppText>
          <AppText numberOfLines={4} style={styles.value}>
            {value === null || value === undefined || value === '' ? '-' : value}
          </AppText>
        </View>
      ))}
      {children ? <View style={styles.row}>{children}</View> : null}
    </SettingsSection>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    hero: {
      padding: space.large,
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: space.large,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    picture: {
      width: 80,
      height: 80,
      borderRadius: radius.medium,
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.background,
    },
    image: { width: 80, height: 80 },
    // Texts that get less room than this beside the picture go below it.
    texts: { flex: 1, minWidth: 110, gap: space.tiny },
    name: { fontFamily: font.bold, fontSize: textSize.title, textAlign: textStart() },
    row: {
      minHeight: 48,
      paddingHorizontal: 14,
      paddingVertical: space.small,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: space.large,
    },
    label: { color: theme.textSecondary, textAlign: textStart() },
    value: { flexShrink: 1, textAlign: textEnd() },
    pill: {
      alignSelf: alignStart(),
      paddingHorizontal: space.medium,
      paddingVertical: space.hair,
      borderRadius: radius.round,
    },
    pillText: { fontSize: textSize.small },
  });
