import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row, select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { CalendarDays } from './CalendarDays';
import { CalendarMonths } from './CalendarMonths';
import { dateInYear, isMonthShowable, monthName, type DateBounds } from './calendarPage';
import {
  calendarPartsForDate,
  clampCanonicalDate,
  localizeDateTimeDigits,
  shiftCalendarMonth,
  type CalendarParts,
} from './dateTimeValues';

interface Props extends DateBounds {
  /** The date that the dialog would apply; empty while a year is being typed that has none. */
  value: string;
  onChange: (date: string) => void;
}

/** One month in the calendar of the language. Turning the pages leaves the date alone. */
export function AppCalendarPicker({ value, onChange, minimumDate, maximumDate }: Props) {
  const locale = i18n.locale;
  const bounds = { minimumDate, maximumDate };
  const pageOf = (date: string) =>
    calendarPartsForDate(clampCanonicalDate(date, minimumDate, maximumDate), locale);
  const [page, setPage] = useState(() => pageOf(value));
  const [choosingMonth, setChoosingMonth] = useState(false);

  // A new date brings its own month up.
  const source = [value, minimumDate, maximumDate, locale].join();
  const [shownSource, setShownSource] = useState(source);
  if (shownSource !== source) {
    setShownSource(source);
    if (value) setPage(pageOf(value));
  }

  /** Whoever goes on without having typed a whole year chooses from what the page shows. */
  function show(next: CalendarParts) {
    setPage(next);
    if (!value) onChange(dateInYear(next, bounds, locale) ?? '');
  }

  return (
    <View>
      <PageHeader
        page={page}
        bounds={bounds}
        expanded={choosingMonth}
        onTurn={show}
        onToggle={() => {
          show(page);
          setChoosingMonth(!choosingMonth);
        }}
      />
      {choosingMonth ? (
        <CalendarMonths
          page={page}
          bounds={bounds}
          onYear={onChange}
          onSelect={(date) => {
            setPage(pageOf(date));
            setChoosingMonth(false);
            onChange(date);
          }}
        />
      ) : (
        <CalendarDays
          page={page}
          bounds={bounds}
          value={value}
          onSelect={({ day, canonical }) => {
            setPage({ ...page, day });
            onChange(canonical);
          }}
        />
      )}
    </View>
  );
}

interface HeaderProps {
  page: CalendarParts;
  bounds: DateBounds;
  expanded: boolean;
  onTurn: (page: CalendarParts) => void;
  onToggle: () => void;
}

function PageHeader({ page, bounds, expanded, onTurn, onToggle }: HeaderProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const title = `${monthName(page.month)} ${localizeDateTimeDigits(page.year, i18n.locale)}`;

  function turnButton(delta: number, label: string, icon: IconName) {
    const next = shiftCalendarMonth(page, delta, i18n.locale);
    const disabled = !isMonthShowable(next, bounds, i18n.locale);
    return (
      <AppPressable
        accessibilityLabel={label}
        disabled={disabled}
        onPress={() => onTurn(next)}
        style={[styles.turn, disabled && styles.disabled]}
      >
        <AppIcon name={icon} size={26} color={theme.textPrimary} />
      </AppPressable>
    );
  }

  return (
    <View style={styles.header}>
      {turnButton(-1, i18n.t('calendar.previousMonth'), select('chevron-right', 'chevron-left'))}
      <AppPressable
        accessibilityLabel={`${title}, ${i18n.t('calendar.chooseMonthYear')}`}
        accessibilityState={{ expanded }}
        onPress={onToggle}
        style={styles.titleButton}
      >
        <AppText aria-live="polite" style={styles.title}>
          {title}
        </AppText>
        <AppIcon name={expanded ? 'expand-less' : 'expand-more'} size={20} />
      </AppPressable>
      {turnButton(1, i18n.t('calendar.nextMonth'), select('chevron-left', 'chevron-right'))}
    </View>
  );
}

const makeStyles = (_theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: {
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'space-between',
      marginBottom: space.small,
    },
    turn: {
      width: touchSize,
      height: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.round,
    },
    disabled: { opacity: 0.3 },
    titleButton: {
      flexShrink: 1,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.tiny,
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      borderRadius: radius.medium,
    },
    title: { flexShrink: 1, fontFamily: font.bold, fontSize: textSize.body, textAlign: 'center' },
  });
