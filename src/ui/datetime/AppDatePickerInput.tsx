import { useState } from 'react';
import type { DimensionValue } from 'react-native';
import { i18n } from '../../i18n/i18n';
import type { IconName } from '../text/AppIcon';
import { AppCalendarPicker } from './AppCalendarPicker';
import { AppDateTimeFieldShell } from './AppDateTimeFieldShell';
import { AppDateTimePickerModal } from './AppDateTimePickerModal';
import type { DateBounds } from './calendarPage';
import { clampCanonicalDate, dateWithinBounds, formatPickerDate } from './dateTimeValues';

export interface AppDatePickerInputProps extends DateBounds {
  title?: string;
  /** "YYYY-MM-DD", Gregorian in both languages, or empty. */
  value: string;
  setValue: (date: string) => void;
  iconName?: IconName;
  allowClear?: boolean;
  disabled?: boolean;
  invalid?: boolean;
  /** After the dialog has closed, and after a new value was set. */
  onBlur?: () => void;
  width?: DimensionValue;
}

export function AppDatePickerInput({
  title,
  value,
  setValue,
  iconName = 'calendar-today',
  minimumDate,
  maximumDate,
  allowClear = false,
  disabled = false,
  invalid = false,
  onBlur,
  width,
}: AppDatePickerInputProps) {
  const [expanded, setExpanded] = useState(false);
  const [pending, setPending] = useState('');

  function open() {
    setPending(clampCanonicalDate(value, minimumDate, maximumDate));
    setExpanded(true);
  }

  function close() {
    setExpanded(false);
    onBlur?.();
  }

  function write(date: string) {
    setValue(date);
    close();
  }

  return (
    <>
      <AppDateTimeFieldShell
        title={title}
        valueLabel={formatPickerDate(value, i18n.locale)}
        placeholder={i18n.t('calendar.selectDate')}
        iconName={iconName}
        width={width}
        expanded={expanded}
        disabled={disabled}
        invalid={invalid}
        onPress={open}
        accessibilityHint={i18n.t('calendar.openDatePicker')}
      />
      <AppDateTimePickerModal
        visible={expanded}
        title={title || i18n.t('form.date')}
        onCancel={close}
        onApply={() => write(pending)}
        onClear={allowClear && value ? () => write('') : undefined}
        applyDisabled={!dateWithinBounds(pending, minimumDate, maximumDate)}
      >
        <AppCalendarPicker
          value={pending}
          onChange={setPending}
          minimumDate={minimumDate}
          maximumDate={maximumDate}
        />
      </AppDateTimePickerModal>
    </>
  );
}
