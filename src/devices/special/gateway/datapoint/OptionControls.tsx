/*
 * Lets a person pick one of the options of a datapoint, from a single button or from a list that
 * unfolds. The dropdown builds its list from the same buttons, wrapping execute so that a pick
 * also closes the list. What is selected is not stored here but read from point.value, so the mark
 * moves when the point brings a new value and not at the press. The one piece of state is whether
 * the person wants the list open.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../../i18n/direction';
import { i18n } from '../../../../i18n/i18n';
import { withAlpha } from '../../../../theme/color';
import { radius, space, textSize, touchSize } from '../../../../theme/measures';
import type { Theme } from '../../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../../theme/ThemeProvider';
import { AppPressable } from '../../../../ui/buttons/AppPressable';
import { AppIcon } from '../../../../ui/text/AppIcon';
import { AutoDirectionText } from '../../../../ui/text/AutoDirectionText';
import type { DatapointOption } from '../model/datapoint';
import { findModbusGatewayOption } from '../model/points';
import { type ControlProps, optionVisual } from './pointPresentation';

/**
 * Extends ControlProps so that the dropdown can spread its own props into a button and replace
 * execute alone.
 */
interface OptionProps extends ControlProps {
  option: DatapointOption;
}

/** One value of a choice. It is sent at once. */
export function OptionButton({ option, point, visual, disabled, execute }: OptionProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { label, value } = option;
  // Strict equality without conversion: an option with the number 1 is not marked for a point that
  // holds the text "1".
  const isSelected = value === point.value;
  // The option's own icon and colour where they can be used, otherwise those of the tile. The icon
  // shows in both states, but the colour appears just on the selected option.
  const { icon, color } = optionVisual(option, visual, theme);
  const named = { point: point.title, option: label };
  return (
    <AppPressable
      accessibilityLabel={i18n.t('modbusGateway.selectOptionAccessibility', named)}
      accessibilityState={{ selected: isSelected }}
      disabled={disabled}
      onPress={() => execute(value)}
      style={[
        styles.option,
        isSelected && { borderColor: color, backgroundColor: withAlpha(color, 0x14) },
        disabled && styles.disabled,
      ]}
    >
      <AppIcon
        name={icon}
        type="MaterialCommunityIcons"
        size={18}
        color={isSelected ? color : theme.textSecondary}
      />
      <AutoDirectionText numberOfLines={2} style={[styles.label, isSelected && { color }]}>
        {label}
      </AutoDirectionText>
      {isSelected ? (
        <AppIcon name="check-circle" type="MaterialCommunityIcons" size={16} color={color} />
      ) : null}
    </AppPressable>
  );
}

/** A choice that has too much to show. Its list opens in the tile. */
export function DropdownControl(control: ControlProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  // Holds the wish, not the fact: the list is shown if the tile is also enabled.
  const [wantsList, setWantsList] = useState(false);
  const { point, disabled, execute } = control;
  // A tile that becomes disabled folds its list at once without touching the wish, so a list that
  // was open comes back when the tile is enabled again.
  const isOpen = wantsList && !disabled;
  // A value that matches no option leaves this empty, and the button then shows the prompt to
  // select a value.
  const chosen = findModbusGatewayOption(point, point.value);
  const label = chosen?.label ?? i18n.t('modbusGateway.selectValue');
  const name = i18n.t('modbusGateway.openOptionsAccessibility', { point: point.title });
  // The list keys are the JSON of the values, which keeps the number 1 and the text "1" apart; as
  // bare React keys both would become the same string.
  return (
    <View style={styles.dropdown}>
      <AppPressable
        accessibilityLabel={`${name}, ${label}`}
        accessibilityState={{ expanded: isOpen }}
        disabled={disabled}
        onPress={() => setWantsList(!isOpen)}
        style={[styles.option, disabled && styles.disabled]}
      >
        <AutoDirectionText numberOfLines={2} style={[styles.label, styles.chosen]}>
          {label}
        </AutoDirectionText>
        <AppIcon
          name={isOpen ? 'chevron-up' : 'chevron-down'}
          type="MaterialCommunityIcons"
          size={20}
          color={theme.textSecondary}
        />
      </AppPressable>
      {isOpen ? (
        <ScrollView
          nestedScrollEnabled
          // A number of the same dialog may still have the keyboard: the first tap chooses.
          keyboardShouldPersistTaps="handled"
          style={styles.list}
          contentContainerStyle={styles.dropdown}
        >
          {point.options.map((option) => (
            <OptionButton
              key={JSON.stringify(option.value)}
              {...control}
              option={option}
              execute={(value) => {
                // The wish is withdrawn with the pick. Left true, it would unfold the list again
                // as soon as the tile is enabled after the command.
                setWantsList(false);
                execute(value);
              }}
            />
          ))}
        </ScrollView>
      ) : null}
    </View>
  );
}

/**
 * The option style serves both the buttons and the head of the dropdown, so they match in height
 * and border. Beyond a height of 230 the list scrolls inside the tile.
 */
const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    option: {
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.medium,
      backgroundColor: theme.surface,
    },
    disabled: { opacity: 0.5 },
    label: { flexShrink: 1, fontSize: textSize.note },
    chosen: { flex: 1, textAlign: textStart() },
    dropdown: { gap: space.small },
    list: { maxHeight: 230 },
  });
