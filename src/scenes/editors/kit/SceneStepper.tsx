import { StyleSheet } from 'react-native';
import { DeviceStepper } from '../../../devices/tiles/DeviceStepper';
import { i18n } from '../../../i18n/i18n';
import { font, textSize } from '../../../theme/measures';
import { AppText } from '../../../ui/text/AppText';

interface Props {
  /** What is made less or more. */
  label: string;
  /** The value with its unit, as people read it. */
  text: string;
  /** A held button goes on stepping. */
  onStep: (direction: 1 | -1) => void;
}

/** A quantity that is set in steps: less at the left and more at the right, in both languages. */
export function SceneStepper({ label, text, onStep }: Props) {
  return (
    <DeviceStepper
      repeats
      decrease={{ label: i18n.t('calendar.decrease', { field: label }) }}
      increase={{ label: i18n.t('calendar.increase', { field: label }) }}
      onStep={onStep}
    >
      <AppText role="status" aria-live="polite" style={styles.value}>
        {text}
      </AppText>
    </DeviceStepper>
  );
}

const styles = StyleSheet.create({
  value: {
    minWidth: 112,
    fontSize: textSize.heading,
    lineHeight: 32,
    fontFamily: font.bold,
    textAlign: 'center',
    writingDirection: 'ltr',
  },
});
