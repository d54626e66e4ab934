import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { buildTimeValue, formatPickerTime, parseTimeValue, type TimeParts } from './dateTimeValues';
import { TimePart } from './TimePart';

interface Props {
  value: string;
  onChange: (value: string) => void;
  /** False while one of the fields holds no possible number. */
  onValidityChange?: (valid: boolean) => void;
}

export function AppTimeSelector({ value, onChange, onValidityChange }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const [hourValid, setHourValid] = useState(true);
  const [minuteValid, setMinuteValid] = useState(true);
  const valid = hourValid && minuteValid;
  useEffect(() => onValidityChange?.(valid), [onValidityChange, valid]);

  const time = parseTimeValue(value);
  function change({ hour, minute }: TimeParts) {
    const next = buildTimeValue(hour, minute, value);
    if (next) onChange(next);
  }

  return (
    <View style={styles.selector}>
      <View style={styles.preview}>
        <AppIcon name="schedule" size={26} color={theme.accent} />
        <AppText aria-live="polite" style={styles.time}>
          {formatPickerTime(value, i18n.locale)}
        </AppText>
      </View>
      <View style={styles.parts}>
        <TimePart
          label={i18n.t('calendar.hour')}
          unit="hour"
          time={time}
          onChange={change}
          onValidityChange={setHourValid}
        />
        <AppText aria-hidden style={styles.colon}>
          :
        </AppText>
        <TimePart
          label={i18n.t('calendar.minute')}
          unit="minute"
          time={time}
          onChange={change}
          onValidityChange={setMinuteValid}
        />
      </View>
      <AppText style={styles.hint}>{i18n.t('calendar.time24Hint')}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    selector: { alignItems: 'center', gap: space.large },
    preview: { ...ltrLayout, flexDirection: 'row', alignItems: 'center', gap: space.small },
    time: {
      fontFamily: font.bold,
      fontSize: textSize.figure,
      lineHeight: 44,
      writingDirection: 'ltr',
    },
    parts: {
      width: '100%',
      maxWidth: 208,
      // The hour stands left of the minute in every language, as it is written.
      ...ltrLayout,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.large,
    },
    // In line with the fields, which stand below a label.
    colon: { marginTop: 20, fontFamily: font.bold, fontSize: textSize.heading },
    hint: { color: theme.textSecondary, fontSize: textSize.small, textAlign: 'center' },
  });
