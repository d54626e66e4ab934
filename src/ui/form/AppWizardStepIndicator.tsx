import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { localizeDigits } from '../../i18n/digits';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';

interface Props {
  steps?: readonly { title: string }[];
  /** Counted from 0; held within the steps. */
  current?: number;
  showTitle?: boolean;
}

export function AppWizardStepIndicator({ steps = [], current = 0, showTitle = true }: Props) {
  const styles = useThemedStyles(makeStyles);
  const at = Math.max(0, Math.min(current, steps.length - 1));
  const title = steps[at]?.title;
  const label = i18n.t('public.stepLabel', {
    n: localizeDigits(steps.length ? at + 1 : 0),
    total: localizeDigits(steps.length),
  });
  return (
    <View style={styles.indicator}>
      <AppText style={styles.label}>{label}</AppText>
      {showTitle && title ? <AppText style={styles.title}>{title}</AppText> : null}
      <View style={styles.dots} aria-hidden>
        {steps.map((_, index) => (
          <Fragment key={index}>
            {index > 0 ? <View style={[styles.bar, index <= at && styles.reached]} /> : null}
            <Dot number={index + 1} done={index < at} current={index === at} />
          </Fragment>
        ))}
      </View>
    </View>
  );
}

function Dot({ number, done, current }: { number: number; done: boolean; current: boolean }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={[styles.dot, (done || current) && styles.reached]}>
      {done ? (
        <AppIcon name="check" size={12} color={theme.onAccent} />
      ) : (
        // The label says the same in large letters.
        <AppText allowFontScaling={false} style={[styles.number, current && styles.currentNumber]}>
          {localizeDigits(number)}
        </AppText>
      )}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    indicator: { width: '100%' },
    label: { color: theme.textSecondary, fontSize: 11 },
    title: { fontSize: 16 },
    dots: { flexDirection: row(), alignItems: 'center', marginTop: space.small },
    dot: {
      minWidth: 26,
      minHeight: 26,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1.5,
      borderRadius: 13,
      borderColor: theme.border,
      backgroundColor: theme.surface,
    },
    reached: { borderColor: theme.accent, backgroundColor: theme.accent },
    number: { color: theme.textSecondary, fontSize: 12, textAlign: 'center' },
    currentNumber: { color: theme.onAccent },
    bar: {
      flex: 1,
      height: 3,
      marginHorizontal: space.tiny,
      borderRadius: 2,
      backgroundColor: theme.divider,
    },
  });
