import { StyleSheet, View } from 'react-native';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize } from '../../../theme/measures';
import { showAlert } from '../../../ui/dialogs/alerts';
import { AppText } from '../../../ui/text/AppText';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { ALL_CURTAINS, type PairedMasks, RF_COMMANDS, type RfCommand } from './soravelModel';
import { DIRECTION_ICONS, directionRequest, learnedText, targetLabel } from './soravelView';
import type { SoravelController } from './useSoravelController';

export interface TargetPanelProps {
  paired: PairedMasks;
  /** A curtain, or all of them. */
  selected: number;
  controller: SoravelController;
}

/** Moves the chosen curtain, or all of them. */
export function ControlPanel({ paired, selected, controller }: TargetPanelProps) {
  const { operation, canControl, isOnline, sendCommand } = controller;
  const requestOf = (command: RfCommand) =>
    canControl && isOnline ? directionRequest(paired, selected, command, operation) : null;

  /** What moves is stopped, also where another curtain is chosen. */
  function descriptionOf(command: RfCommand): string {
    const moving = requestOf(command) ? (operation?.curtain ?? selected) : selected;
    return moving === selected ? learnedText(paired, selected, command) : targetLabel(moving);
  }

  function press(command: RfCommand): void {
    const request = requestOf(command);
    if (!request) return;
    const send = () => sendCommand(request);
    if (request.curtain === ALL_CURTAINS && command !== 'stop') confirmGroup(command, send);
    else send();
  }

  return (
    <View style={styles.panel}>
      <AppText style={styles.title}>{targetLabel(selected)}</AppText>
      <DeviceControlGrid
        fixedColumns
        columns={3}
        gap={8}
        items={RF_COMMANDS}
        keyExtractor={(command) => command}
        renderItem={(command) => (
          <DeviceCommandTile
            label={i18n.t(`soravel.${command}`)}
            description={descriptionOf(command)}
            icon={DIRECTION_ICONS[command]}
            iconType="MaterialIcons"
            pending={operation?.command === command && operation.curtain === selected}
            disabled={requestOf(command) === null}
            goesOn={command === 'stop'}
            onPress={() => press(command)}
          />
        )}
      />
    </View>
  );
}

function confirmGroup(command: RfCommand, send: () => void): void {
  const direction = i18n.t(`soravel.${command}`);
  showAlert(
    i18n.t('soravel.confirmGroupTitle'),
    i18n.t('soravel.confirmGroupBody', { direction }),
    [
      { text: i18n.t('public.accept'), onPress: send },
      { text: i18n.t('public.cancel'), style: 'cancel' },
    ],
  );
}

const styles = StyleSheet.create({
  panel: { gap: space.small },
  title: { fontFamily: font.bold, fontSize: textSize.body },
});
