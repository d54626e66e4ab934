import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { ControlState } from '../commands/deviceChannel';
import { CommandStatus } from './CommandStatus';
import { degrees } from './deviceMetric';
import { DeviceStepper } from './DeviceStepper';

interface Props {
  /** Chooses the texts. */
  device: 'boiler' | 'hotel';
  /** Names what is heated or cooled. */
  name: string;
  icon: IconName;
  /** In °C, like the target. */
  temperature: number | null;
  /** What was asked for last, or what the device says. */
  target: number | null;
  /** What may be asked for, with its unit. */
  range?: string;
  /** How the commands for this target stand. */
  state: ControlState;
  onStep: (direction: 1 | -1) => void;
  /** What else belongs to it. */
  children?: ReactNode;
}

/** How warm something is, and the buttons for how warm it shall be. */
export function TargetPanel({
  device,
  name,
  icon,
  temperature,
  target,
  range,
  state: { pending, error, disabled },
  onStep,
  children,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View {...groupProps('group', name)} style={styles.panel}>
      <View style={styles.heading}>
        <AppIcon name={icon} type="MaterialCommunityIcons" size={22} color={theme.accent} />
        <AppText style={styles.name}>{name}</AppText>
        <View accessible>
          <AppText style={styles.note}>{i18n.t(`home.${device}Current`)}</AppText>
          <AppText style={styles.current}>{degrees(temperature)}</AppText>
        </View>
      </View>
      <DeviceStepper
        decrease={{ disabled, label: i18n.t(`home.${device}DecreaseTarget`, { name }) }}
        increase={{ disabled, label: i18n.t(`home.${device}IncreaseTarget`, { name }) }}
        onStep={onStep}
      >
        <AppText style={styles.note}>{i18n.t(`home.${device}Target`)}</AppText>
        <CommandStatus live {...{ pending, error }} value={degrees(target, 0)} />
        {range ? <AppText style={styles.note}>{range}</AppText> : null}
      </DeviceStepper>
      {children}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    panel: {
      padding: space.medium,
      gap: space.medium,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.medium,
    },
    heading: { flexDirection: row(), alignItems: 'center', gap: space.small },
    name: { flex: 1, fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    note: { fontSize: textSize.small, color: theme.textSecondary, textAlign: 'center' },
    current: { fontFamily: font.bold, fontSize: textSize.note, textAlign: 'center' },
  });
