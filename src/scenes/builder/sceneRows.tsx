import { deviceKindOf } from '../../core/model/deviceKinds';
import { deviceTypeOf } from '../../devices/host/deviceTypes';
import { i18n } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { sceneActionDescription } from '../model/actionTexts';
import type { SceneAction, SceneTrigger } from '../model/sceneDraft';
import { outputLabel, type SceneTargets } from '../model/sceneTargets';
import { triggerIcon } from '../model/triggerProperties';
import { conditionDescription, timeSummary } from '../model/triggerTexts';
import type { SceneEditor } from './createSceneEditor';
import { ElementRow, type ElementRowProps } from './ElementRow';

interface Props {
  editor: SceneEditor;
  targets: SceneTargets;
  disabled: boolean;
}

export function TriggerRow({
  trigger,
  editor,
  targets,
  disabled,
}: Props & { trigger: SceneTrigger }) {
  const { theme } = useActiveTheme();
  const common = {
    accent: theme.accent,
    disabled,
    onRemove: () => editor.remove('triggers', trigger.id),
  };
  if (trigger.kind === 'time') {
    return (
      <ElementRow
        {...common}
        icon="clock-outline"
        iconType="MaterialCommunityIcons"
        title={i18n.t('sceneBuilder.kindTime')}
        text={timeSummary(trigger)}
        onPress={() => editor.open({ kind: 'time', editing: trigger })}
      />
    );
  }
  const target = targets[trigger.channelPk];
  if (!target) return <GoneRow {...common} />;
  const { pk, name } = target.registration;
  return (
    <ElementRow
      {...common}
      icon={triggerIcon(deviceKindOf(target.registration).name)}
      iconType="MaterialCommunityIcons"
      title={name}
      {...conditionDescription(trigger.condition, target)}
      onPress={() =>
        editor.open({ kind: 'deviceEditor', slot: 'triggers', device: pk, editing: trigger })
      }
    />
  );
}

export function ActionRow({ action, editor, targets, disabled }: Props & { action: SceneAction }) {
  const { theme } = useActiveTheme();
  const common = {
    accent: theme.accentSecondary,
    disabled,
    onRemove: () => editor.remove('actions', action.id),
  };
  const target = targets[action.channelPk];
  if (!target) return <GoneRow {...common} />;
  const { registration } = target;
  const { icon, iconType } = deviceTypeOf(registration);
  return (
    <ElementRow
      {...common}
      icon={icon}
      iconType={iconType}
      title={registration.name}
      place={joinParts(outputLabel(target), registration.zone?.name)}
      {...sceneActionDescription(action, target)}
      onPress={() =>
        editor.open({
          kind: 'deviceEditor',
          slot: 'actions',
          device: registration.pk,
          editing: action,
        })
      }
    />
  );
}

/** Its device has left the home: it can only be removed. */
function GoneRow(props: Pick<ElementRowProps, 'accent' | 'disabled' | 'onRemove'>) {
  return (
    <ElementRow
      {...props}
      hasWarning
      icon="bolt"
      title={i18n.t('sceneBuilder.targetUnavailable')}
      text={i18n.t('sceneBuilder.removeUnavailableTarget')}
    />
  );
}
