import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { space } from '../../../theme/measures';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppDatePickerInput } from '../../../ui/datetime/AppDatePickerInput';
import { AppTimePickerInput } from '../../../ui/datetime/AppTimePickerInput';
import { AppErrorMessage } from '../../../ui/form/AppErrorMessage';
import {
  dateOf,
  localMoment,
  localMomentOf,
  parseMoment,
  timeOf,
  writeMoment,
  type ZonedTime,
} from '../../model/moment';
import { isOver } from '../../model/nextRun';
import { REPEAT } from '../../model/scene';
import type { TimeTrigger } from '../../model/sceneDraft';
import { RepeatField } from './RepeatField';

/** From this window width on, time and date stand side by side. */
const WIDE = 600;

type TimeFields = Pick<TimeTrigger, 'repeat' | 'time'>;

interface Props {
  initial: TimeTrigger | null;
  onSubmit: (trigger: TimeFields) => void;
}

/** When a scene runs, by the clock of this phone. */
export function TimeForm({ initial, onSubmit }: Props) {
  const isWide = useWindowDimensions().width >= WIDE;
  const [repeat, setRepeat] = useState<number>(initial?.repeat ?? REPEAT.DAILY);
  const [start, setStart] = useState(() =>
    localMoment(parseMoment(initial?.time ?? '')?.at ?? Date.now()),
  );
  const [date, time] = [dateOf(start), timeOf(start)];
  const chosen = chosenOf(initial, repeat, start);
  const [refused, setRefused] = useState<string | null>(null);

  function submit() {
    if (chosen !== initial && isOver(chosen)) setRefused(chosen.time);
    else onSubmit({ repeat, time: chosen.time });
  }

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
      <AppErrorMessage
        error={i18n.t('sceneBuilder.momentOver')}
        visible={refused === chosen.time && repeat === REPEAT.ONCE}
      />
      <AppButton title={i18n.t('sceneBuilder.done')} onPress={submit} />
    </>
  );
}

/** What was only looked at stays as it was stored, by the clock that it was stored with. */
function chosenOf(initial: TimeTrigger | null, repeat: number, start: ZonedTime): TimeFields {
  const isSame = initial?.repeat === repeat && parseMoment(initial.time)?.at === start.at;
  return isSame ? initial : { repeat, time: writeMoment(start) };
}

const styles = StyleSheet.create({
  sideBySide: { gap: space.medium },
  half: { flex: 1 },
});
