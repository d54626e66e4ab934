import { useEffect, useEffectEvent, useRef, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { space, touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { failureMessageKey, type CommandFailure } from './channelTileState';
import { DeviceTileSurface } from './DeviceTileSurface';
import { repeatWhileHeld } from './repeatWhileHeld';
import { TileIcon } from './TileIcon';

export interface StepControl {
  /** Says what is made less or more: two steppers of a dialog must not sound alike. */
  label: string;
  disabled?: boolean;
  /** How the last command of this button failed. */
  error?: CommandFailure;
}

interface Props {
  decrease: StepControl;
  increase: StepControl;
  hint?: string;
  /** A held button goes on stepping. Only for drafts: a device would follow halfway. */
  repeats?: boolean;
  /** `heldFor`: milliseconds since the finger went down; 0 for a tap. */
  onStep: (direction: 1 | -1, heldFor: number) => void;
  /** The value, between the buttons. */
  children: ReactNode;
}

/** Less at the left and more at the right, in both languages. */
export function DeviceStepper({ decrease, increase, onStep, children, ...rest }: Props) {
  return (
    <View style={styles.row}>
      <StepButton {...rest} {...decrease} icon="minus" onStep={(held) => onStep(-1, held)} />
      <View style={styles.value}>{children}</View>
      <StepButton {...rest} {...increase} icon="plus" onStep={(held) => onStep(1, held)} />
    </View>
  );
}

interface ButtonProps extends StepControl, Pick<Props, 'hint' | 'repeats'> {
  icon: 'minus' | 'plus';
  onStep: (heldFor: number) => void;
}

function StepButton({
  label,
  icon,
  hint,
  repeats = false,
  disabled = false,
  error = false,
  onStep,
}: ButtonProps) {
  const [isHeld, setIsHeld] = useState(false);
  const hasRepeated = useRef(false);
  const stepOnHold = useEffectEvent((heldFor: number) => {
    hasRepeated.current = true;
    onStep(heldFor);
  });
  const isRepeating = repeats && isHeld && !disabled;
  useEffect(() => (isRepeating ? repeatWhileHeld(stepOnHold) : undefined), [isRepeating]);

  const { theme } = useActiveTheme();
  const failed = Boolean(error);
  const news = failureMessageKey(error);
  return (
    <DeviceTileSurface
      onPressIn={() => {
        hasRepeated.current = false;
        setIsHeld(true);
      }}
      onPressOut={() => setIsHeld(false)}
      // Without a handler for long presses, a browser opens its menu under the resting finger.
      onLongPress={repeats ? () => {} : undefined}
      accessibilityLabel={news ? `${label}, ${i18n.t(news)}` : label}
      accessibilityHint={hint}
      disabled={disabled}
      onPress={() => {
        if (!hasRepeated.current) onStep(0);
        hasRepeated.current = false;
      }}
      active={false}
      failed={failed}
      faded={disabled}
      style={[styles.button, { backgroundColor: withAlpha(theme.accent, 0x1f) }]}
    >
      <TileIcon
        icon={icon}
        iconType="MaterialCommunityIcons"
        active={false}
        pending={false}
        failed={failed}
        size={24}
        box={32}
      />
    </DeviceTileSurface>
  );
}

const styles = StyleSheet.create({
  row: { ...ltrLayout, flexDirection: 'row', alignItems: 'center', gap: space.small },
  value: { flexGrow: 1, flexShrink: 1, alignItems: 'center' },
  button: {
    minHeight: touchSize + space.small,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
