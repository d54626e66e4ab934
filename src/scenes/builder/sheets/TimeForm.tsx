import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { space } from '../../../theme/measures';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppDatePickerInput } from '../../../ui/datetime/AppDatePickerInput';
import { AppTimePickerInput } from '../../../ui/datetime/AppTimePickerInput';
import {
  dateOf,
  localMoment,
  localMomentOf,
  parseMoment,
  timeOf,
  writeMoment,
} from '../../model/moment';
import { REPEAT } from '../../model/scene';
import type { TimeTrigger } from '../../model/sceneDraft';
import { RepeatField } from './RepeatField';

/** From this window width on, time and date stand side by side. */
const WIDE = 600;

interface Props {
  initial: TimeTrigger | null;
  onSubmit: (trigger: Pick<TimeTrigger, 'repeat' | 'time'>) => void;
}

/** When a scene runs, by the clock of this phone. */
export function TimeForm({ initial, onSubmit }: Props) {
  const isWide = useWindowDimensions().width >= WIDE;
  const [repeat, setRepeat] = useState<number>(initial?.repeat ?? REPEAT.DAILY);
  const [start, setStart] = useState(() =>
    localMoment(parseMoment(initial?.time ?? '')?.at ?? Date.now()),
  );
  const [date, time] = [dateOf(start), timeOf(start)];
  return (
    <>
      <RepeatField repeat={repeat} start={start} onChange={setRepeat} />
      <View style={isWide && [styles.sideBySide, { flexDirection: row() }]}>
        <View style={isWide && styles.half}>
          <AppTimePickerInput
            title={i18n.t('form.time')}
            iconName="timer"
            value={time}
            setValue={(next) => setStart(localMomentOf(date, next))}
          />
        </View>
        <View style={isWide && styles.half}>
          <AppDatePickerInput
            title={i18n.t('form.date')}
            value={date}
            setValue={(next) => setStart(localMomentOf(next, time))}
          />
        </View>
      </View>
      <AppButton
        title={i18n.t('sceneBuilder.done')}
        onPress={() => onSubmit({ repeat, time: writeMoment(start) })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  sideBySide: { gap: space.medium },
  half: { flex: 1 },
});
