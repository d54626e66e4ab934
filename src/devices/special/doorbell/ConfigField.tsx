import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row, select, textStart } from '../../../i18n/direction';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppTextInput } from '../../../ui/form/inputs/AppTextInput';
import { Slider } from '../../../ui/lists/Slider';
import { AppIcon, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import {
  DOORBELL_LIMITS,
  type DoorbellBrightnessKey,
  type DoorbellConfigKey,
  type DoorbellDistanceKey,
  type DoorbellError,
  normalizeDoorbellInteger,
  sliderPosition,
} from './doorbellModel';

interface FieldProps<Key extends DoorbellConfigKey> {
  fieldKey: Key;
  /** The value as it is being edited. */
  value: number | string;
  /** What the device has. */
  fallback?: number;
  error?: DoorbellError;
  disabled: boolean;
  onChange: (key: DoorbellConfigKey, value: number | string) => void;
}

export function BrightnessField(props: FieldProps<DoorbellBrightnessKey>) {
  const styles = useThemedStyles(makeStyles);
  const [moving, setMoving] = useState<number | null>(null);
  const percent = moving ?? normalizeDoorbellInteger(props.value);
  const shown = `${percent === null ? '—' : localizeDigits(percent)}${select('٪', '%')}`;
  return (
    <ConfigField
      {...props}
      icon="brightness-6"
      valueText={shown}
      limits={DOORBELL_LIMITS.brightness}
      onMove={setMoving}
    >
      <AppText style={styles.value}>{shown}</AppText>
    </ConfigField>
  );
}

export function DistanceField(props: FieldProps<DoorbellDistanceKey>) {
  const styles = useThemedStyles(makeStyles);
  const { fieldKey, error, disabled, onChange } = props;
  const [moving, setMoving] = useState<number | null>(null);
  const value = moving ?? props.value;
  const mm = i18n.t('doorbell.mm');
  return (
    <ConfigField
      {...props}
      icon="map-marker-distance"
      limits={DOORBELL_LIMITS.distance}
      onMove={setMoving}
    >
      <AppTextInput
        width={DISTANCE_WIDTH}
        style={styles.inputFrame}
        inputStyle={styles.input}
        accessibilityLabel={`${i18n.t(`doorbell.${fieldKey}`)}, ${mm}`}
        accessibilityState={{ invalid: error !== undefined }}
        // What was typed stays as it was typed.
        value={typeof value === 'number' ? localizeDigits(value) : value}
        onChangeText={(text) => onChange(fieldKey, text)}
        editable={!disabled}
        keyboardType="number-pad"
        inputMode="numeric"
        maxLength={4}
        selectTextOnFocus
      />
      <AppText aria-hidden style={styles.unit}>
        {mm}
      </AppText>
    </ConfigField>
  );
}

interface Props extends FieldProps<DoorbellConfigKey> {
  icon: IconName;
  limits: { minimum: number; maximum: number };
  valueText?: string;
  onMove: (position: number | null) => void;
  /** The value in figures. */
  children: ReactNode;
}

function ConfigField({
  fieldKey,
  value,
  fallback,
  error,
  disabled,
  onChange,
  icon,
  limits,
  valueText,
  onMove,
  children,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = i18n.t(`doorbell.${fieldKey}`);
  const hint = i18n.t(`doorbell.${fieldKey}Hint`);
  return (
    <View style={styles.field}>
      <View style={styles.header}>
        <AppIcon name={icon} type="MaterialCommunityIcons" size={20} color={theme.accent} />
        <AppText style={styles.label}>{label}</AppText>
        {children}
      </View>
      <Slider
        accessibilityLabel={label}
        accessibilityHint={hint}
        valueText={valueText}
        value={sliderPosition(value, fallback, limits)}
        minimumValue={limits.minimum}
        maximumValue={limits.maximum}
        step={1}
        disabled={disabled}
        onMove={onMove}
        onRelease={(position) => onChange(fieldKey, position)}
      />
      <AppText style={styles.hint}>{hint}</AppText>
      {error ? (
        <AppText role="alert" style={[styles.hint, styles.error]}>
          {i18n.t(`doorbell.validation_${error}`)}
        </AppText>
      ) : null}
    </View>
  );
}

const DISTANCE_WIDTH = 132;

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    field: { gap: space.hair },
    header: {
      minHeight: touchSize,
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: space.small,
    },
    // Where large text leaves less, the input takes the next line.
    label: { flex: 1, minWidth: 96, fontSize: textSize.note, textAlign: textStart() },
    value: { fontFamily: font.bold, fontSize: textSize.note, writingDirection: 'ltr' },
    inputFrame: { marginVertical: 0 },
    input: { minHeight: touchSize, paddingVertical: space.small, writingDirection: 'ltr' },
    unit: { fontSize: textSize.small, color: theme.textSecondary },
    hint: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    error: { color: theme.dangerText },
  });
