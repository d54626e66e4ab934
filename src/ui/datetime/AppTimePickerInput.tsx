import { useState } from 'react';
import type { DimensionValue } from 'react-native';
import { i18n } from '../../i18n/i18n';
import type { IconName } from '../text/AppIcon';
import { AppDateTimeFieldShell } from './AppDateTimeFieldShell';
import { AppDateTimePickerModal } from './AppDateTimePickerModal';
import { AppTimeSelector } from './AppTimeSelector';
import { buildTimeValue, formatPickerTime, parseTimeValue } from './dateTimeValues';

export interface AppTimePickerInputProps {
  title?: string;
  iconName?: IconName;
  /** "HH:MM:SS" and an offset, which a change keeps. */
  value: string;
  setValue: (time: string) => void;
  disabled?: boolean;
  invalid?: boolean;
  /** After the dialog has closed, and after a new value was set. */
  onBlur?: () => void;
  width?: DimensionValue;
}

export function AppTimePickerInput({
  title,
  iconName = 'schedule',
  value,
  setValue,
  disabled = false,
  invalid = false,
  onBlur,
  width,
}: AppTimePickerInputProps) {
  const [expanded, setExpanded] = useState(false);
  const [pending, setPending] = useState('');
  const [valid, setValid] = useState(true);

  function open() {
    const { hour, minute, valid: stored } = parseTimeValue(value);
    setPending(stored ? value : (buildTimeValue(hour, minute, value) ?? ''));
    setExpanded(true);
  }

  function close() {
    setExpanded(false);
    onBlur?.();
  }

  return (
    <>
      <AppDateTimeFieldShell
        title={title}
        valueLabel={formatPickerTime(value, i18n.locale)}
        placeholder={i18n.t('calendar.selectTime')}
        iconName={iconName}
        width={width}
        expanded={expanded}
        disabled={disabled}
        invalid={invalid}
        onPress={open}
        accessibilityHint={i18n.t('calendar.openTimePicker')}
      />
      <AppDateTimePickerModal
        visible={expanded}
        title={title || i18n.t('form.time')}
        onCancel={close}
        onApply={() => {
          setValue(pending);
          close();
        }}
        applyDisabled={!valid || !parseTimeValue(pending).valid}
      >
        <AppTimeSelector value={pending} onChange={setPending} onValidityChange={setValid} />
      </AppDateTimePickerModal>
    </>
  );
}
