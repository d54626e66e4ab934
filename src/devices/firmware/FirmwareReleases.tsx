import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { localizeDigits } from '../../i18n/digits';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../../ui/text/AppText';
import { AutoDirectionText } from '../../ui/text/AutoDirectionText';
import type { FirmwareMetadata, FirmwareRelease } from './policy/release';

interface Props {
  metadata: FirmwareMetadata;
  /** The latest release is newer than the installed one. */
  available: boolean;
  /** The releases come from an earlier check, since the last one failed or is still under way. */
  isOld: boolean;
}

const DETAILS = [
  ['warnings', 'home.update.updateWarnings'],
  ['changes', 'home.update.updateChanges'],
  ['notes', 'home.update.updateNotes'],
] as const;

/** The installed and the latest release, and what the maker says about the latter. */
export function FirmwareReleases({ metadata: { current, latest }, available, isOld }: Props) {
  const styles = useThemedStyles(makeStyles);
  const details = DETAILS.filter(([field]) => latest[field]?.trim());
  return (
    <>
      <Card title="home.update.versionsTitle">
        <View style={styles.versions}>
          <Version label="home.update.currentVersion" release={current} />
          <Version label="home.update.latestVersion" release={latest}>
            {available && latest.necessary ? (
              <AppText style={styles.mandatory}>
                {i18n.t('firmwarePolicy.mandatoryRelease')}
              </AppText>
            ) : null}
          </Version>
        </View>
        {isOld ? (
          <AppText style={styles.note}>{i18n.t('home.update.versionsRetained')}</AppText>
        ) : null}
      </Card>
      {details.length > 0 ? (
        <Card title="home.update.releaseDetails">
          {details.map(([field, label]) => (
            <View key={field}>
              <AppText style={styles.note}>{i18n.t(label)}</AppText>
              <AutoDirectionText>{latest[field]}</AutoDirectionText>
            </View>
          ))}
        </Card>
      ) : null}
    </>
  );
}

function Version({
  label,
  release,
  children,
}: {
  label: PlainTextKey;
  release: FirmwareRelease;
  children?: ReactNode;
}) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.version}>
      <AppText style={styles.note}>{i18n.t(label)}</AppText>
      <AppText style={styles.number}>{localizeDigits(release.version)}</AppText>
      {children}
    </View>
  );
}

function Card({ title, children }: { title: PlainTextKey; children: ReactNode }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.card}>
      <AppText role="heading" aria-level={2} style={styles.title}>
        {i18n.t(title)}
      </AppText>
      {children}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      padding: space.large,
      gap: space.small,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    title: { fontFamily: font.bold },
    versions: { flexDirection: row(), flexWrap: 'wrap', gap: space.medium },
    version: { flexGrow: 1, flexBasis: 140 },
    number: { fontSize: textSize.figure, lineHeight: 44, fontFamily: font.bold },
    mandatory: { fontSize: textSize.small, color: theme.warningText },
    note: { fontSize: textSize.small, lineHeight: 20, color: theme.textSecondary },
  });
