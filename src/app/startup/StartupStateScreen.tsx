import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { localizeDigits } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { onBackPress } from '../../platform/backButton';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { AppButton } from '../../ui/buttons/AppButton';
import { useTap } from '../../ui/buttons/useTap';
import { AppScreen } from '../../ui/surface/AppScreen';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { StartupStatus, UpdateDetail } from './states';

interface Problem {
  icon: IconName;
  title: PlainTextKey;
  message: PlainTextKey;
}

const NO_CONNECTION: Problem = {
  icon: 'cloud-off',
  title: 'startup.networkErrorTitle',
  message: 'startup.networkErrorMessage',
};

const PROBLEMS: Partial<Record<StartupStatus, Problem>> = {
  'company-error': {
    icon: 'business',
    title: 'startup.companyErrorTitle',
    message: 'startup.companyErrorMessage',
  },
  'identity-error': {
    icon: 'fingerprint',
    title: 'startup.identityErrorTitle',
    message: 'startup.identityErrorMessage',
  },
  'font-error': {
    icon: 'text-fields',
    title: 'startup.fontErrorTitle',
    message: 'startup.fontErrorMessage',
  },
};

interface Props {
  status: StartupStatus;
  detail: UpdateDetail | null;
  onRetry: () => void;
  onContinue: () => void;
}

export function StartupStateScreen({ status, detail, onRetry, onContinue }: Props) {
  const { theme } = useActiveTheme();
  if (status === 'update-required') return <UpdateCard detail={detail} onContinue={onContinue} />;
  const problem = PROBLEMS[status] ?? NO_CONNECTION;
  if (status !== 'font-error') {
    return <ProblemScreen problem={problem} action="public.tryAgain" onPress={onRetry} />;
  }
  return (
    <StateCard icon={problem.icon} tint={theme.danger}>
      <WithoutAppFont
        title={i18n.t(problem.title)}
        message={i18n.t(problem.message)}
        onRetry={onRetry}
      />
    </StateCard>
  );
}

function UpdateCard({ detail, onContinue }: Pick<Props, 'detail' | 'onContinue'>) {
  const { theme } = useActiveTheme();
  const passBy = useEffectEvent(() => {
    onContinue();
    return true;
  });
  // Otherwise the phone's own button would close what somebody was typing behind the card. By no earlier
  // effect: the screens behind it may mount in the same moment, and who listened last is asked first.
  useEffect(() => onBackPress(() => passBy()), []);
  return (
    <StateCard icon="system-update" tint={theme.accent}>
      <CardTexts title={i18n.t('startup.updateTitle')} message={updateMessage(detail)} />
      <AppButton title={i18n.t('public.continue')} onPress={onContinue} />
    </StateCard>
  );
}

interface ProblemScreenProps {
  problem: Problem;
  /** What the button says. */
  action: PlainTextKey;
  onPress: () => void;
}

/** Stands in place of everything else. */
export function ProblemScreen({ problem, action, onPress }: ProblemScreenProps) {
  const { theme } = useActiveTheme();
  return (
    <StateCard icon={problem.icon} tint={theme.danger}>
      <CardTexts title={i18n.t(problem.title)} message={i18n.t(problem.message)} />
      <AppButton title={i18n.t(action)} onPress={onPress} />
    </StateCard>
  );
}

function updateMessage(detail: UpdateDetail | null): string {
  const message = i18n.t('startup.updateMessage', {
    latest: localizeDigits(detail?.latest ?? '—'),
    current: localizeDigits(detail?.current ?? '—'),
  });
  return detail?.description ? `${message}\n${detail.description}` : message;
}

function StateCard({
  icon,
  tint,
  children,
}: {
  icon: IconName;
  tint: string;
  children: ReactNode;
}) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppScreen style={styles.screen}>
      <View role="alert" aria-live="polite" style={styles.card}>
        <View style={styles.tile}>
          <AppIcon name={icon} size={28} color={tint} />
        </View>
        {children}
      </View>
    </AppScreen>
  );
}

function CardTexts({ title, message }: { title: string; message: string }) {
  const styles = useThemedStyles(makeStyles);
  useAnnouncement(`${title}. ${message}`);
  return (
    <>
      <AppText role="heading" style={styles.title}>
        {title}
      </AppText>
      <AppText style={styles.message}>{message}</AppText>
    </>
  );
}

/** The app's font is what failed here, so nothing of the card may need it. */
function WithoutAppFont({
  title,
  message,
  onRetry,
}: {
  title: string;
  message: string;
  onRetry: () => void;
}) {
  const styles = useThemedStyles(makeStyles);
  const label = i18n.t('public.tryAgain');
  const tap = useTap();
  useAnnouncement(`${title}. ${message}`);
  return (
    <>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.message}>{message}</Text>
      <Pressable
        role="button"
        aria-label={label}
        onPress={(event) => {
          if (tap.ends(event)) onRetry();
        }}
        style={styles.plainButton}
      >
        <Text style={styles.plainLabel}>{label}</Text>
      </Pressable>
    </>
  );
}

const makeStyles = (theme: Theme) =>
  StyleSheet.create({
    screen: { justifyContent: 'center', paddingHorizontal: 20 },
    card: {
      width: '100%',
      maxWidth: 440,
      padding: 24,
      gap: 12,
      borderRadius: 20,
      alignItems: 'center',
      backgroundColor: theme.surface,
    },
    tile: {
      width: 56,
      height: 56,
      borderRadius: 18,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.surfaceElevated,
    },
    title: { fontSize: 20, textAlign: 'center', color: theme.textPrimary },
    message: { fontSize: 14, lineHeight: 23, textAlign: 'center', color: theme.textSecondary },
    plainButton: {
      width: '100%',
      minHeight: 48,
      borderRadius: 10,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.accent,
    },
    plainLabel: { fontSize: 17, color: theme.onAccent },
  });
