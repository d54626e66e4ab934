import { useRef, useState } from 'react';
import { StyleSheet, View, type PressableInstance } from 'react-native';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { withAlpha } from '../../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { focusControl } from '../../../ui/accessibility/focusControl';
import { groupProps } from '../../../ui/accessibility/groupProps';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import type { ZonedTime } from '../../model/moment';
import { formatNextRun, getNextRunMoment } from '../../model/nextRun';
import {
  describeRepeat,
  REPEAT_OPTIONS,
  type RepeatOption,
  repeatOptionOf,
} from '../../model/repeats';

interface Props {
  repeat: number;
  start: ZonedTime;
  onChange: (repeat: number) => void;
}

/** How often a trigger runs, with the sentence that says when. */
export function RepeatField({ repeat, start, onChange }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const [expanded, setExpanded] = useState(false);
  const field = useRef<PressableInstance>(null);
  const chosen = repeatOptionOf(repeat);
  const describe = (option: RepeatOption) =>
    describeRepeat(option, start, getNextRunMoment(start, option.repeat) ?? start);
  const description = describe(chosen);
  const next = formatNextRun(start, repeat);
  return (
    <View style={styles.field}>
      <AppText style={styles.title}>{i18n.t('scenes.trigger')}</AppText>
      <AppPressable
        ref={field}
        accessibilityLabel={`${i18n.t('scenes.trigger')}: ${i18n.t(chosen.label)}`}
        accessibilityHint={description}
        accessibilityState={{ expanded }}
        onPress={() => setExpanded(!expanded)}
        style={[styles.header, expanded && { borderColor: theme.accent }]}
      >
        <AppIcon name={chosen.icon} size={20} color={theme.accent} />
        <AppText style={styles.label}>{i18n.t(chosen.label)}</AppText>
        <AppIcon name={expanded ? 'expand-less' : 'expand-more'} size={22} />
      </AppPressable>
      {expanded ? (
        <View {...groupProps('radiogroup', i18n.t('accessibility.chooseOption'))}>
          {REPEAT_OPTIONS.map((option) => (
            <Option
              key={option.repeat}
              option={option}
              hint={describe(option)}
              isChosen={option === chosen}
              onPress={() => {
                onChange(option.repeat);
                setExpanded(false);
                focusControl(field.current);
              }}
            />
          ))}
        </View>
      ) : (
        <>
          <AppText style={styles.text}>{description}</AppText>
          {next ? (
            <View style={styles.next}>
              <AppIcon name="schedule" size={16} />
              <AppText style={[styles.text, styles.label]}>{next}</AppText>
            </View>
          ) : null}
        </>
      )}
    </View>
  );
}

interface OptionProps {
  option: RepeatOption;
  hint: string;
  isChosen: boolean;
  onPress: () => void;
}

function Option({ option, hint, isChosen, onPress }: OptionProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = isChosen ? theme.accent : undefined;
  return (
    <AppPressable
      role="radio"
      accessibilityLabel={i18n.t(option.label)}
      accessibilityHint={hint}
      accessibilityState={{ checked: isChosen }}
      onPress={onPress}
      insetFocus
      style={[styles.option, isChosen && styles.chosen]}
    >
      <AppIcon name={option.icon} size={20} color={color} />
      <AppText style={[styles.label, isChosen && { color, fontFamily: font.bold }]}>
        {i18n.t(option.label)}
      </AppText>
      {isChosen ? <AppIcon name="check" size={20} color={color} /> : null}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    field: { gap: space.small },
    title: { fontSize: textSize.note, color: theme.textSecondary },
    header: {
      minHeight: touchSize + space.small,
      paddingHorizontal: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: 10,
      backgroundColor: theme.surface,
    },
    label: { flex: 1 },
    text: { fontSize: textSize.note, lineHeight: 20, color: theme.textSecondary },
    next: { flexDirection: row(), alignItems: 'center', gap: space.small },
    option: {
      minHeight: touchSize,
      paddingHorizontal: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderRadius: radius.small,
    },
    chosen: { backgroundColor: withAlpha(theme.accent, 0x14) },
  });
