import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { textTone } from '../../../theme/color';
import { font, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppAlert2B } from '../../../ui/dialogs/alerts';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { SmallAction } from '../SmallAction';
import type { TargetPanelProps } from './ControlPanel';
import { ALL_CURTAINS, RF_COMMANDS, type RfCommand, type SoravelAction } from './soravelModel';
import { DIRECTION_ICONS, targetLabel, targetLearned } from './soravelView';

/** Teaches the device what the remote of the chosen curtain sends, and makes it forget. */
export function ManagementPanel({ paired, selected, controller }: TargetPanelProps) {
  const styles = useThemedStyles(makeStyles);
  const { operation, canControl, isOnline, sendCommand } = controller;
  return (
    <View style={styles.panel}>
      <AppText style={styles.title}>{targetLabel(selected)}</AppText>
      {RF_COMMANDS.map((command) => (
        <DirectionRow
          key={command}
          command={command}
          target={selected}
          learned={targetLearned(paired, selected, command)}
          disabled={!canControl || !isOnline || operation !== null}
          onAction={(action) => sendCommand({ action, curtain: selected, command })}
        />
      ))}
      {selected === ALL_CURTAINS ? (
        <AppText style={styles.hint}>{i18n.t('soravel.groupManagementHint')}</AppText>
      ) : null}
    </View>
  );
}

interface RowProps {
  command: RfCommand;
  target: number;
  learned: boolean;
  disabled: boolean;
  onAction: (action: SoravelAction) => void;
}

function DirectionRow({ command, target, learned, disabled, onAction }: RowProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = learned ? theme.success : theme.textSecondary;
  return (
    <View style={styles.row}>
      <AppIcon name={DIRECTION_ICONS[command]} size={20} color={color} />
      <View style={styles.texts}>
        <AppText style={styles.direction}>{i18n.t(`soravel.${command}`)}</AppText>
        <AppText style={[styles.state, { color: textTone(theme.surfaceElevated, color) }]}>
          {i18n.t(learned ? 'soravel.learned' : 'soravel.notLearned')}
        </AppText>
      </View>
      <View style={styles.actions}>
        {target === ALL_CURTAINS ? null : (
          <SmallAction
            label={i18n.t(learned ? 'soravel.relearn' : 'soravel.learn')}
            disabled={disabled}
            onPress={() => onAction('learn')}
          />
        )}
        {learned ? (
          <SmallAction
            label={i18n.t('soravel.test')}
            disabled={disabled}
            onPress={() => onAction('test')}
          />
        ) : null}
        {learned && target !== ALL_CURTAINS ? (
          <SmallAction
            destructive
            label={i18n.t('soravel.forget')}
            disabled={disabled}
            onPress={() => confirmForget(command, target, () => onAction('forget'))}
          />
        ) : null}
      </View>
    </View>
  );
}

function confirmForget(command: RfCommand, target: number, forget: () => void): void {
  const names = { direction: i18n.t(`soravel.${command}`), curtain: targetLabel(target) };
  AppAlert2B(
    i18n.t('soravel.confirmForgetTitle'),
    i18n.t('soravel.confirmForgetBody', names),
    forget,
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    panel: { gap: space.small },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    // On the narrowest phones a row just holds its longest word and its actions in Persian.
    row: { flexDirection: row(), alignItems: 'center', gap: space.tiny },
    texts: { flex: 1, minWidth: 58 },
    direction: { fontSize: textSize.note, textAlign: textStart() },
    state: { fontSize: textSize.tiny, textAlign: textStart() },
    actions: {
      flexShrink: 1,
      flexDirection: row(),
      flexWrap: 'wrap',
      justifyContent: 'flex-end',
      gap: space.tiny,
    },
    hint: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
