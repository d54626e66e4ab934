import { useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelectedFamily } from '../../../core/family/useLiveHome';
import { deviceKindOf } from '../../../core/model/deviceKinds';
import { sameID } from '../../../core/model/records';
import type { Registration, ResourceId } from '../../../core/model/types';
import { useStore } from '../../../core/shapes/useStore';
import { i18n } from '../../../i18n/i18n';
import { showAppMessage } from '../../../ui/dialogs/flash';
import { Sheet } from '../../../ui/dialogs/Sheet';
import {
  RESPONSIVE_MODAL_MAX_WIDTH,
  RESPONSIVE_MODAL_WIDE_MAX_WIDTH,
  responsiveModalLayout,
} from '../../../ui/surface/responsiveModalLayout';
import { AppText } from '../../../ui/text/AppText';
import { sceneEditorsOf } from '../../editors/sceneEditors';
import { TRIGGER_KIND } from '../../model/sceneDraft';
import { registrationsOf } from '../../model/sceneTargets';
import type { OpenSheet, SceneEditor } from '../createSceneEditor';
import { DeviceActionEditor, DeviceTriggerEditor } from './DeviceEditor';
import { DeviceList } from './DeviceList';
import { SheetFrame } from './SheetFrame';
import { TimeForm } from './TimeForm';
import { TriggerTypes } from './TriggerTypes';

/** Everything with which triggers and actions are added and changed, one step after another. */
export function SceneSheets({ editor }: { editor: SceneEditor }) {
  const sheet = useStore(editor, (state) => state.sheet);
  // What was open stays on the sheet while it leaves the screen.
  const [shown, setShown] = useState(sheet);
  if (sheet && sheet !== shown) setShown(sheet);
  const isWide = useIsWide(shown);
  const height = useFullHeight(shown?.kind === 'deviceEditor', isWide);
  if (!shown) return null;
  return (
    <Sheet
      visible={sheet !== null}
      onClose={editor.close}
      label={titleOf(shown)}
      maxWidth={isWide ? RESPONSIVE_MODAL_WIDE_MAX_WIDTH : RESPONSIVE_MODAL_MAX_WIDTH}
      style={height}
    >
      <SheetFrame
        key={shown.id}
        title={titleOf(shown)}
        onClose={editor.close}
        scrollable={shown.kind !== 'deviceList'}
      >
        <Step editor={editor} sheet={shown} />
      </SheetFrame>
    </Sheet>
  );
}

function titleOf(sheet: OpenSheet): string {
  switch (sheet.kind) {
    case 'triggerType':
      return i18n.t('sceneBuilder.addTrigger');
    case 'time':
      return i18n.t('sceneBuilder.kindTime');
    case 'deviceList':
      return i18n.t('sceneBuilder.pickDevice');
    case 'deviceEditor':
      if (sheet.slot === 'triggers') return i18n.t('sceneBuilder.becomesLabel');
      return i18n.t(sheet.editing ? 'sceneBuilder.editAction' : 'sceneBuilder.addAction');
  }
}

interface StepProps<Shown = OpenSheet> {
  editor: SceneEditor;
  sheet: Shown;
}

function Step({ editor, sheet }: StepProps) {
  switch (sheet.kind) {
    case 'triggerType':
      return (
        <TriggerTypes
          onSelect={(kind) =>
            editor.open(
              kind === TRIGGER_KIND.TIME
                ? { kind: 'time', editing: null }
                : { kind: 'deviceList', slot: 'triggers' },
            )
          }
        />
      );
    case 'time':
      return (
        <TimeForm initial={sheet.editing} onSubmit={(trigger) => editor.submitTime(trigger)} />
      );
    case 'deviceList': {
      const { slot } = sheet;
      return (
        <DeviceList
          slot={slot}
          onSelect={(device) => editor.open({ kind: 'deviceEditor', slot, device, editing: null })}
        />
      );
    }
    case 'deviceEditor':
      return <DeviceStep editor={editor} sheet={sheet} />;
  }
}

function DeviceStep({ editor, sheet }: StepProps<Extract<OpenSheet, { kind: 'deviceEditor' }>>) {
  const reg = useSceneDevice(sheet.device);
  // The device was removed from the home while the form was open.
  if (!reg) return <AppText>{i18n.t('sceneBuilder.targetUnavailable')}</AppText>;
  if (sheet.slot === 'triggers') {
    return (
      <DeviceTriggerEditor
        reg={reg}
        initial={sheet.editing}
        onSubmit={(submission) => editor.submitCondition(submission)}
      />
    );
  }
  return (
    <DeviceActionEditor
      reg={reg}
      initial={sheet.editing}
      onSubmit={(submission) => {
        if (!editor.submitAction(submission, deviceKindOf(reg))) return;
        showAppMessage({ message: i18n.t('sceneBuilder.actionReplaced'), type: 'info' });
      }}
    />
  );
}

function useSceneDevice(device: ResourceId | null): Registration | null {
  return useSelectedFamily(
    (family) => registrationsOf(family).find(({ pk }) => sameID(pk, device)) ?? null,
  );
}

function useIsWide(sheet: OpenSheet | null): boolean {
  const reg = useSceneDevice(sheet?.kind === 'deviceEditor' ? sheet.device : null);
  return sceneEditorsOf(reg).isWide ?? false;
}

/** Forms take all the height that a sheet may have: nothing jumps when an answer brings a question. */
function useFullHeight(isFull: boolean, wide: boolean) {
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  return isFull && { height: responsiveModalLayout({ ...window, insets, wide }).maxHeight };
}
