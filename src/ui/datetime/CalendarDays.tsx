import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, radius, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';
import { weekdayNames, type DateBounds } from './calendarPage';
import { dayKeys } from './dayKeys';
import {
  calendarMonthGrid,
  dateWithinBounds,
  formatPickerDate,
  localizeDateTimeDigits,
  todayDate,
  type CalendarCell,
  type CalendarParts,
} from './dateTimeValues';

interface Props {
  page: CalendarParts;
  bounds: DateBounds;
  value: string;
  onSelect: (cell: CalendarCell) => void;
}

export function CalendarDays({ page, bounds, value, onSelect }: Props) {
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const locale = i18n.locale;
  const { year, month } = page;
  const cells = useMemo(() => calendarMonthGrid({ year, month }, locale), [year, month, locale]);
  const today = todayDate();
  const enabled = (date: string) => dateWithinBounds(date, bounds.minimumDate, bounds.maximumDate);
  const dates = cells.flatMap((cell) => (cell && enabled(cell.canonical) ? cell.canonical : []));
  const tabStop = [value, today].find((date) => dates.includes(date)) ?? dates[0];
  return (
    <View>
      <View style={styles.week} aria-hidden>
        {weekdayNames(locale).map((name) => (
          <AppText key={name} style={styles.weekday}>
            {i18n.t(`calendar.weekdayShort.${name}`).slice(0, large ? 2 : undefined)}
          </AppText>
        ))}
      </View>
      <View
        role="radiogroup"
        aria-label={i18n.t('calendar.chooseMonthYear')}
        style={styles.days}
        {...dayKeys.grid}
      >
        {cells.map((cell, place) =>
          cell ? (
            <Day
              key={cell.canonical}
              cell={cell}
              selected={cell.canonical === value}
              today={cell.canonical === today}
              disabled={!enabled(cell.canonical)}
              tabStop={cell.canonical === tabStop}
              onPress={() => onSelect(cell)}
            />
          ) : (
            <View key={place} style={styles.place} />
          ),
        )}
      </View>
    </View>
  );
}

interface DayProps {
  cell: CalendarCell;
  selected: boolean;
  today: boolean;
  disabled: boolean;
  tabStop: boolean;
  onPress: () => void;
}

function Day({ cell, selected, today, disabled, tabStop, onPress }: DayProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      {...dayKeys.day(tabStop)}
      role="radio"
      accessibilityLabel={formatPickerDate(cell.canonical, i18n.locale)}
      accessibilityState={{ checked: selected }}
      disabled={disabled}
      onPress={onPress}
      insetFocus
      style={[styles.place, disabled && styles.disabled]}
    >
      <View style={[styles.day, selected && styles.selected, today && !selected && styles.today]}>
        <AppText style={[styles.number, selected && styles.selectedNumber]}>
          {localizeDateTimeDigits(cell.day, i18n.locale)}
        </AppText>
      </View>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    week: { flexDirection: row(), marginBottom: 4 },
    weekday: {
      width: `${100 / 7}%`,
      color: theme.textSecondary,
      fontSize: textSize.small,
      textAlign: 'center',
    },
    // Room for six weeks, or the buttons would move from month to month.
    days: {
      flexDirection: row(),
      flexWrap: 'wrap',
      alignContent: 'flex-start',
      minHeight: 6 * touchSize,
    },
    place: {
      width: `${100 / 7}%`,
      minHeight: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
    },
    disabled: { opacity: 0.3 },
    day: {
      width: '100%',
      maxWidth: 38,
      aspectRatio: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderRadius: radius.round,
      borderColor: 'transparent',
    },
    selected: { backgroundColor: theme.accent },
    today: { borderColor: theme.accent },
    number: { textAlign: 'center' },
    selectedNumber: { color: theme.onAccent, fontFamily: font.bold },
  });
