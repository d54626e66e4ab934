import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { ltrLayout, row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { groupProps } from '../../../ui/accessibility/groupProps';
import { type Choice, ChoiceTile } from './ChoiceTile';
import { sceneChoiceColumns } from './choiceColumns';

export interface SceneSegmentOption<Value> extends Choice {
  value: Value;
}

interface Props<Value> {
  options: readonly SceneSegmentOption<Value>[];
  /** 1 and true are two values. One that no option has leaves all of them unchosen. */
  value: unknown;
  onChange: (value: Value) => void;
  accessibilityLabel?: string;
  /** How many stand side by side, in the order of the device in both languages. */
  columns?: number;
}

/** One of a few values, in reading order. */
export function SceneSegmented<Value extends string | number | boolean>({
  options,
  value,
  onChange,
  accessibilityLabel = i18n.t('accessibility.chooseOption'),
  columns,
}: Props<Value>) {
  const usual = sceneChoiceColumns(useWindowDimensions().width, options.length);
  return (
    <View
      {...groupProps('radiogroup', accessibilityLabel)}
      style={[styles.group, columns ? styles.asOnDevice : { flexDirection: row() }]}
    >
      {options.map(({ value: own, ...choice }) => (
        <ChoiceTile
          key={`${typeof own} ${own}`}
          {...choice}
          isChosen={own === value}
          columns={columns ?? usual}
          onPress={() => onChange(own)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  group: { flexWrap: 'wrap', margin: -3 },
  asOnDevice: { ...ltrLayout, flexDirection: 'row' },
});
