import { useEffect, useId, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { DigitField } from '../form/inputs/DigitField';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { stepTimeParts, type TimeParts } from './dateTimeValues';
import { isTimeNumber, settledField, shownField, typeInto } from './timeField';

interface Props {
  label: string;
  unit: 'hour' | 'minute';
  time: TimeParts;
  onChange: (time: TimeParts) => void;
  onValidityChange: (valid: boolean) => void;
}

const HIGHEST = { hour: 23, minute: 59 };

export function TimePart({ label, unit, time, onChange, onValidityChange }: Props) {
  const styles = useThemedStyles(makeStyles);
  const highest = HIGHEST[unit];
  const labelId = useId();
  const [kept, setKept] = useState(() => settledField(time[unit]));
  const [focused, setFocused] = useState(false);
  const field = shownField(kept, time[unit], focused);
  const valid = isTimeNumber(field.text, highest);

  useEffect(() => onValidityChange(valid), [onValidityChange, valid]);

  function step(delta: number) {
    const next = stepTimeParts(time.hour, time.minute, unit, delta);
    setKept(settledField(next[unit]));
    onChange(next);
  }

  function type(digits: string) {
    const next = typeInto(field, digits, highest);
    setKept(next);
    if (isTimeNumber(digits, highest)) onChange({ ...time, [unit]: next.value });
  }

  function leave() {
    setFocused(false);
    if (valid) setKept(settledField(time[unit]));
  }

  return (
    <View style={styles.part}>
      <AppText id={labelId} aria-hidden style={styles.label}>
        {label}
      </AppText>
      <StepButton
        name="add"
        label={i18n.t('calendar.increase', { field: label })}
        onPress={() => step(1)}
      />
      <DigitField
        label={label}
        labelId={labelId}
        value={field.text}
        onChange={type}
        length={2}
        invalid={!valid}
        onFocus={() => {
          setKept(field);
          setFocused(true);
        }}
        onBlur={leave}
        style={styles.field}
      />
      <StepButton
        name="remove"
        label={i18n.t('calendar.decrease', { field: label })}
        onPress={() => step(-1)}
      />
    </View>
  );
}

interface StepButtonProps {
  name: 'add' | 'remove';
  label: string;
  onPress: () => void;
}

function StepButton({ name, label, onPress }: StepButtonProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={label}
      onPress={onPress}
      style={styles.step}
      pressedStyle={styles.pressed}
    >
      <AppIcon name={name} size={24} color={theme.accent} />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    part: { flex: 1, alignItems: 'center' },
    label: { color: theme.textSecondary, fontSize: textSize.note },
    field: { width: '100%', minHeight: 56, fontFamily: font.bold, fontSize: textSize.heading },
    step: {
      width: 48,
      height: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
      marginVertical: space.tiny,
      borderRadius: 10,
    },
    pressed: { opacity: 0.58 },
  });
