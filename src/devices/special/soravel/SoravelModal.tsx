import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { space } from '../../../theme/measures';
import { AppSegmented } from '../../../ui/buttons/AppSegmented';
import { useShortWindow } from '../../../ui/surface/useShortWindow';
import { SyncPanel } from '../SyncPanel';
import { ControlPanel } from './ControlPanel';
import type { SoravelTab } from './createSoravelController';
import { ManagementPanel } from './ManagementPanel';
import { OperationPanel } from './OperationPanel';
import type { PairedMasks } from './soravelModel';
import { SIDE_BY_SIDE } from './soravelView';
import { TargetsPane } from './TargetsPane';
import type { SoravelController } from './useSoravelController';

interface Props {
  controller: SoravelController;
  /** Teaching and forgetting are offered, too. */
  canManage?: boolean;
}

/** What the dialog of a curtain group shows. */
export function SoravelModal({ controller, canManage = false }: Props) {
  const { paired, ready, access, isOnline, choice, chooseTab, syncState } = controller;
  const tab = canManage ? choice.tab : 'control';
  const isShort = useShortWindow();
  return (
    <View style={[styles.content, !isShort && styles.fitted]}>
      {canManage ? (
        <AppSegmented
          accessibilityLabel={i18n.t('soravel.pairingManagement')}
          value={tab}
          onChange={chooseTab}
          options={[
            { value: 'control', label: i18n.t('soravel.control'), icon: 'tune' },
            {
              value: 'management',
              label: i18n.t('soravel.pairingManagement'),
              icon: 'settings-remote',
            },
          ]}
        />
      ) : null}
      {paired && ready ? (
        <Workspace {...{ paired, controller, tab }} />
      ) : (
        <SyncPanel
          icon="sync-problem"
          title={i18n.t('soravel.syncRequired')}
          message={i18n.t('soravel.syncDescription')}
          action={i18n.t('soravel.syncNow')}
          disabled={!access.canView || !isOnline}
          onSync={syncState}
        />
      )}
    </View>
  );
}

interface WorkspaceProps {
  paired: PairedMasks;
  controller: SoravelController;
  tab: SoravelTab;
}

function Workspace({ paired, controller, tab }: WorkspaceProps) {
  const isShort = useShortWindow();
  const isSideBySide = useWindowDimensions().width >= SIDE_BY_SIDE;
  const { operation, lastResult, canCancel, isOnline, choice } = controller;
  const Panel = tab === 'management' ? ManagementPanel : ControlPanel;
  return (
    <View
      style={[
        styles.workspace,
        !isShort && styles.fitted,
        isSideBySide && { flexDirection: row() },
      ]}
    >
      <View
        style={[
          styles.targets,
          (isSideBySide || !isShort) && styles.fitted,
          isShort && styles.someTargets,
        ]}
      >
        <TargetsPane
          paired={paired}
          selected={choice.target}
          onSelect={controller.chooseTarget}
          filter={choice.filter}
          onFilter={tab === 'management' ? controller.chooseFilter : undefined}
          busy={operation !== null}
        />
        <OperationPanel
          operation={operation}
          result={lastResult}
          cancelDisabled={!canCancel || !isOnline}
          onCancel={() => controller.sendCommand({ action: 'cancel' })}
          onDismiss={controller.clearResult}
        />
      </View>
      <View style={isSideBySide && styles.beside}>
        <Panel paired={paired} selected={choice.target} controller={controller} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { width: '100%', maxWidth: 1040, alignSelf: 'center', gap: space.medium },
  workspace: { gap: space.medium },
  // When a message appears below, only the list of curtains shrinks: no control moves under the finger.
  targets: { gap: space.small },
  fitted: { flex: 1, minHeight: 0 },
  // The curtains scroll by themselves, so that the controls of the chosen one stay in sight.
  someTargets: { height: 240 },
  beside: { width: 370 },
});
