import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from '../../../../core/shapes/useStore';
import { ltrLayout, row, textStart } from '../../../../i18n/direction';
import { localizeReading } from '../../../../i18n/digits';
import { i18n } from '../../../../i18n/i18n';
import { clearerOn } from '../../../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../../../theme/measures';
import type { Theme } from '../../../../theme/palettes';
import { useThemedStyles } from '../../../../theme/ThemeProvider';
import { AppPressable } from '../../../../ui/buttons/AppPressable';
import { Slider } from '../../../../ui/lists/Slider';
import { AppIcon } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import { AutoDirectionTextInput } from '../../../../ui/text/AutoDirectionTextInput';
import { DeviceStepper } from '../../../tiles/DeviceStepper';
import type { GatewayController } from '../controller/createGatewayController';
import { sliderRange } from '../model/control';
import type { DatapointValue } from '../model/datapoint';
import { parseGatewayDraft, readDraft, stepDraft, valueToEdit } from '../model/draft';
import { modbusGatewayIdentityKey } from '../model/points';
import { type ControlProps, draftOf } from './pointPresentation';

interface Props extends ControlProps {
  kind: 'slider' | 'stepper' | 'text';
  drafts: GatewayController['drafts'];
}

/** For numbers and texts: what is entered goes to the gateway only with "Write". */
export function DraftEditor({ point, kind, visual, disabled, execute, drafts }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { title, unit, value: reported } = point;
  const held = useStore(drafts, (all) => all[modbusGatewayIdentityKey(point)]);
  const [moving, setMoving] = useState<number | null>(null);
  const draft = held?.revision === point.revision ? held.text : null;
  const text =
    moving === null ? (draft ?? draftOf(point, valueToEdit(point))) : draftOf(point, moving);
  const value = readDraft(point, text);
  const isText = kind === 'text';
  const hasSteps = kind === 'stepper' && typeof reported === 'number';
  const edit = (next: DatapointValue) => drafts.edit(point, draftOf(point, next));

  const input = (
    <AutoDirectionTextInput
      style={layout.frame}
      inputStyle={[styles.input, !isText && styles.number]}
      value={text}
      onChangeText={(next) => drafts.edit(point, next)}
      editable={!disabled}
      accessibilityLabel={i18n.t('modbusGateway.valueInputAccessibility', { point: title })}
      accessibilityState={{ invalid: value === undefined }}
      keyboardType={isText ? 'default' : 'numbers-and-punctuation'}
      inputMode={isText ? 'text' : 'decimal'}
      prefixLabel={unit || undefined}
    />
  );
  return (
    <View style={styles.editor}>
      {kind === 'slider' ? (
        <ValueSlider {...{ point, visual, disabled, value, setMoving, edit }} />
      ) : null}
      <View style={styles.row}>
        <View style={hasSteps ? layout.stepper : layout.field}>
          {hasSteps ? <Stepper {...{ point, text, disabled, edit }}>{input}</Stepper> : input}
        </View>
        <WriteButton
          title={title}
          color={visual.color}
          disabled={disabled || value === undefined}
          onPress={() => execute(value)}
        />
      </View>
      {value === undefined && !disabled ? (
        <AppText role="alert" style={styles.invalid}>
          {i18n.t('modbusGateway.invalidInput')}
        </AppText>
      ) : null}
    </View>
  );
}

interface StepperProps extends Pick<Props, 'point' | 'disabled'> {
  text: string;
  edit: (value: number) => void;
  children: ReactNode;
}

function Stepper({ point, text, disabled, edit, children }: StepperProps) {
  const from = parseGatewayDraft(point, text);
  const named = { point: point.title };
  const isStuck = disabled || typeof from !== 'number';
  return (
    <DeviceStepper
      repeats
      decrease={{
        label: i18n.t('modbusGateway.decreaseAccessibility', named),
        disabled: isStuck,
      }}
      increase={{
        label: i18n.t('modbusGateway.increaseAccessibility', named),
        disabled: isStuck,
      }}
      onStep={(direction) => {
        const next = typeof from === 'number' ? stepDraft(point, from, direction) : null;
        if (next !== null) edit(next);
      }}
    >
      {children}
    </DeviceStepper>
  );
}

interface SliderProps extends Pick<Props, 'point' | 'visual' | 'disabled'> {
  /** The value that the entered text stands for. */
  value: DatapointValue | undefined;
  setMoving: (value: number | null) => void;
  edit: (value: number) => void;
}

function ValueSlider({ point, visual, disabled, value, setMoving, edit }: SliderProps) {
  const styles = useThemedStyles(makeStyles);
  const range = sliderRange(point);
  if (!range) return null;
  const { minimum, maximum, step } = range;
  const position = typeof value === 'number' ? value : Number(point.value);
  const write = (number: number) => localizeReading(number, point.decimals);
  return (
    <View>
      <Slider
        accessibilityLabel={i18n.t('modbusGateway.sliderAccessibility', { point: point.title })}
        valueText={`${write(position)} ${point.unit}`.trim()}
        value={position}
        minimumValue={minimum}
        maximumValue={maximum}
        step={step}
        disabled={disabled}
        onMove={setMoving}
        onRelease={edit}
        minimumTrackTintColor={visual.color}
      />
      <View aria-hidden style={styles.bounds}>
        <AppText style={styles.bound}>{write(minimum)}</AppText>
        <AppText style={styles.bound}>{write(maximum)}</AppText>
      </View>
    </View>
  );
}

const DARK_INK = '#111827';
const LIGHT_INK = '#FFFFFF';

interface WriteProps {
  /** The title of the datapoint. */
  title: string;
  color: string;
  disabled: boolean;
  onPress: () => void;
}

function WriteButton({ title, color, disabled, onPress }: WriteProps) {
  const styles = useThemedStyles(makeStyles);
  const ink = clearerOn(color, LIGHT_INK, DARK_INK);
  return (
    <AppPressable
      accessibilityLabel={i18n.t('modbusGateway.writeAccessibility', { point: title })}
      disabled={disabled}
      onPress={() => onPress()}
      style={[styles.write, { backgroundColor: color }, disabled && styles.disabled]}
    >
      <AppIcon name="send-outline" type="MaterialCommunityIcons" size={18} color={ink} />
      <AppText style={[styles.writeLabel, { color: ink }]}>{i18n.t('modbusGateway.write')}</AppText>
    </AppPressable>
  );
}

// "Write" stands beside the field or, where a stepper leaves no room, below it and as wide.
const layout = StyleSheet.create({
  field: { flexGrow: 1000, flexBasis: 110 },
  stepper: { flexGrow: 1000, flexBasis: 280 },
  frame: { marginVertical: 0 },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    editor: { gap: space.tiny },
    // Less stands at the left and more at the right, in both languages.
    row: {
      ...ltrLayout,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: space.small,
    },
    input: { minHeight: touchSize, paddingVertical: space.small },
    number: { writingDirection: 'ltr', textAlign: textStart() },
    bounds: { ...ltrLayout, flexDirection: 'row', justifyContent: 'space-between' },
    bound: { fontSize: textSize.small, color: theme.textSecondary },
    write: {
      minHeight: touchSize,
      paddingHorizontal: space.large,
      flexGrow: 1,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.tiny,
      borderRadius: radius.medium,
    },
    writeLabel: { fontFamily: font.bold, fontSize: textSize.note },
    disabled: { opacity: 0.5 },
    invalid: { fontSize: textSize.small, color: theme.dangerText, textAlign: textStart() },
  });
