import { useId, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { DigitField } from '../form/inputs/DigitField';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';
import {
  dateInMonth,
  dateInYear,
  MONTHS,
  monthName,
  typedYear,
  type DateBounds,
} from './calendarPage';
import type { CalendarParts } from './dateTimeValues';

interface Props {
  /** Its day is kept where the chosen month has it. */
  page: CalendarParts;
  bounds: DateBounds;
  /** The same day in the typed year; empty while that year has none to choose. */
  onYear: (date: string) => void;
  onSelect: (date: string) => void;
}

export function CalendarMonths({ page, bounds, onYear, onSelect }: Props) {
  const styles = useThemedStyles(makeStyles);
  const [text, setText] = useState(String(page.year));
  const [shownPage, setShownPage] = useState(page);
  if (shownPage !== page) {
    setShownPage(page);
    setText(String(page.year));
  }
  const year = typedYear(text);

  function dateOf(digits: string): string {
    const typed = typedYear(digits);
    return (typed && dateInYear({ ...page, year: typed }, bounds, i18n.locale)) || '';
  }

  const labelId = useId();
  return (
    <View>
      <View style={styles.year}>
        <AppText id={labelId} aria-hidden style={styles.label}>
          {i18n.t('calendar.year')}
        </AppText>
        <DigitField
          label={i18n.t('calendar.year')}
          labelId={labelId}
          value={text}
          onChange={(digits) => {
            setText(digits);
            onYear(dateOf(digits));
          }}
          length={4}
          invalid={!dateOf(text)}
          style={styles.field}
        />
      </View>
      <View role="radiogroup" aria-label={i18n.t('calendar.chooseMonthYear')} style={styles.months}>
        {MONTHS.map((month) => {
          const date = year && dateInMonth({ year, month, day: page.day }, bounds, i18n.locale);
          return (
            <Month
              key={month}
              name={monthName(month)}
              selected={month === page.month && year === page.year}
              disabled={!date}
              onPress={() => date && onSelect(date)}
            />
          );
        })}
      </View>
    </View>
  );
}

interface MonthProps {
  name: string;
  selected: boolean;
  disabled: boolean;
  onPress: () => void;
}

function Month({ name, selected, disabled, onPress }: MonthProps) {
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  return (
    <View style={[styles.place, large && styles.widePlace]}>
      <AppPressable
        role="radio"
        accessibilityLabel={name}
        accessibilityState={{ checked: selected }}
        disabled={disabled}
        onPress={onPress}
        style={[styles.month, selected && styles.selected, disabled && styles.disabled]}
      >
        <AppText style={[styles.name, selected && styles.selectedName]}>{name}</AppText>
      </AppPressable>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    year: {
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.medium,
      marginBottom: space.medium,
    },
    label: { color: theme.textSecondary },
    field: { width: 104 },
    months: { flexDirection: row(), flexWrap: 'wrap' },
    place: { width: `${100 / 3}%`, padding: space.tiny },
    widePlace: { width: '50%' },
    month: {
      minHeight: touchSize + 4,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: space.tiny,
      borderWidth: 1,
      borderRadius: 10,
      borderColor: theme.border,
    },
    selected: { borderColor: theme.accent, backgroundColor: theme.accent },
    disabled: { opacity: 0.3 },
    name: { fontSize: textSize.note, textAlign: 'center' },
    selectedName: { color: theme.onAccent, fontFamily: font.bold },
  });
