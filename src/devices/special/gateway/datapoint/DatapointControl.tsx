import { StyleSheet, View } from 'react-native';
import { row } from '../../../../i18n/direction';
import { i18n } from '../../../../i18n/i18n';
import { withAlpha } from '../../../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../../../theme/measures';
import { legacyColors, type Theme } from '../../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../../theme/ThemeProvider';
import { AppPressable } from '../../../../ui/buttons/AppPressable';
import { AppIcon } from '../../../../ui/text/AppIcon';
import { AppText } from '../../../../ui/text/AppText';
import type { GatewayController } from '../controller/createGatewayController';
import { type GatewayControl, isTrigger } from '../model/control';
import type { DatapointOption, ModbusDatapoint } from '../model/datapoint';
import { DraftEditor } from './DraftEditor';
import { DropdownControl, OptionButton } from './OptionControls';
import { booleanLabel, type ControlProps } from './pointPresentation';

interface Props extends ControlProps {
  kind: GatewayControl;
  drafts: GatewayController['drafts'];
}

/** The way to command a datapoint that suits it. */
export function DatapointControl({ kind, drafts, ...control }: Props) {
  switch (kind) {
    case 'readonly':
      return null;
    case 'action':
      return <ActionButton {...control} />;
    case 'toggle':
      return <Toggle {...control} />;
    case 'buttons':
      return <OptionButtons {...control} />;
    case 'dropdown':
      return <DropdownControl {...control} />;
    case 'slider':
    case 'stepper':
    case 'text':
      return <DraftEditor {...control} kind={kind} drafts={drafts} />;
  }
}

function ActionButton({ point, visual, disabled, execute }: ControlProps) {
  const styles = useThemedStyles(makeStyles);
  const { widget, title } = point;
  if (!isTrigger(widget)) return null;
  const label = i18n.t(`modbusGateway.trigger_${widget}`);
  const name = i18n.t('modbusGateway.triggerAccessibility', { point: title });
  return (
    <AppPressable
      // Voice control finds a button by the words that stand on it, so its name begins with them.
      accessibilityLabel={`${label}, ${name}`}
      disabled={disabled}
      onPress={() => execute()}
      style={[
        styles.action,
        { backgroundColor: withAlpha(visual.color, 0x14) },
        disabled && styles.disabled,
      ]}
    >
      <AppIcon name={visual.icon} type="MaterialCommunityIcons" size={21} color={visual.color} />
      <AppText style={styles.label}>{label}</AppText>
    </AppPressable>
  );
}

function Toggle({ point, visual, disabled, execute }: ControlProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const isOn = point.value === true;
  return (
    <AppPressable
      role="switch"
      accessibilityLabel={i18n.t('modbusGateway.toggleAccessibility', { point: point.title })}
      accessibilityState={{ checked: isOn }}
      disabled={disabled}
      onPress={() => execute(!isOn)}
      style={[styles.toggle, disabled && styles.disabled]}
    >
      <AppText style={styles.label}>{booleanLabel(point, isOn)}</AppText>
      <View
        style={[
          styles.track,
          { backgroundColor: isOn ? visual.color : theme.textSecondary },
          isOn && styles.trackOn,
        ]}
      >
        <View style={styles.thumb} />
      </View>
    </AppPressable>
  );
}

/** A choice that shows all it has. */
function OptionButtons(control: ControlProps) {
  const styles = useThemedStyles(makeStyles);
  const { point } = control;
  const options = point.widget === 'boolean' ? booleanOptions(point) : point.options;
  return (
    <View style={styles.options}>
      {options.map((option) => (
        <OptionButton key={JSON.stringify(option.value)} option={option} {...control} />
      ))}
    </View>
  );
}

function booleanOptions(point: ModbusDatapoint): DatapointOption[] {
  return [
    { value: true, label: booleanLabel(point, true), icon: 'power', color: '' },
    { value: false, label: booleanLabel(point, false), icon: 'power-off', color: '' },
  ];
}

const makeStyles = (_: Readonly<Theme>) =>
  StyleSheet.create({
    action: {
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.small,
      borderRadius: radius.medium,
    },
    disabled: { opacity: 0.5 },
    label: { flexShrink: 1, fontFamily: font.bold, fontSize: textSize.note },
    toggle: {
      minHeight: touchSize,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: space.small,
      borderRadius: radius.medium,
    },
    // On is at the right in both languages.
    track: {
      width: 50,
      height: 30,
      padding: 3,
      flexDirection: 'row',
      direction: 'ltr',
      borderRadius: 15,
    },
    trackOn: { justifyContent: 'flex-end' },
    thumb: { width: 24, height: 24, borderRadius: 12, backgroundColor: legacyColors.white },
    options: { flexDirection: row(), flexWrap: 'wrap', gap: space.small },
  });
