import { StyleSheet, View } from 'react-native';
import { localizeNumber } from '../../i18n/digits';
import { ltrLayout, row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import type { ZoneSummary } from './zoneSummary';

export function ZoneFigures({ summary }: { summary: ZoneSummary }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { lightsOn, lightsTotal, temperature, power } = summary;
  const isLit = lightsOn > 0;
  return (
    <View style={styles.figures}>
      <Figure
        icon={isLit ? 'lightbulb-on' : 'lightbulb-outline'}
        color={isLit ? theme.accent : theme.textSecondary}
        value={`${localizeNumber(lightsOn, 0)}/${localizeNumber(lightsTotal, 0)}`}
        label={i18n.t('home.lights')}
      />
      <Figure
        icon="thermometer"
        value={temperature === null ? null : localizeNumber(temperature)}
        unit="°C"
        label={i18n.t('home.temperature')}
      />
      <Figure
        icon="flash-outline"
        value={power === null ? null : localizeNumber(power)}
        unit="W"
        label={i18n.t('home.power')}
      />
    </View>
  );
}

interface FigureProps {
  icon: IconName;
  color?: string;
  /** Null when no device reports it. */
  value: string | null;
  unit?: string;
  label: string;
}

function Figure({ icon, color, value, unit, label }: FigureProps) {
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  return (
    <View style={[styles.figure, large && styles.asWideAsItsWords]}>
      <View style={styles.reading}>
        <AppIcon type="MaterialCommunityIcons" name={icon} size={18} color={color} />
        <View style={styles.value}>
          <AppText style={[styles.number, value === null && styles.unknown]}>
            {value ?? '—'}
          </AppText>
          {unit && value !== null ? <AppText style={styles.unit}>{unit}</AppText> : null}
        </View>
      </View>
      <AppText style={styles.label}>{label}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    figures: {
      marginTop: space.medium,
      paddingTop: space.medium,
      flexDirection: row(),
      flexWrap: 'wrap',
      gap: space.small,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: theme.border,
    },
    figure: { flex: 1, alignItems: 'center', gap: space.hair },
    asWideAsItsWords: { flexBasis: 'auto' },
    reading: { flexDirection: row(), alignItems: 'center', gap: space.tiny },
    value: { ...ltrLayout, flexDirection: 'row', alignItems: 'baseline', gap: space.hair },
    number: { fontSize: textSize.body, lineHeight: 24, fontFamily: font.bold },
    unknown: { color: theme.textSecondary },
    unit: { fontSize: textSize.tiny, color: theme.textSecondary },
    label: { fontSize: textSize.tiny, lineHeight: 18, color: theme.textSecondary },
  });
