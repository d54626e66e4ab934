import type { Registration } from '../../core/model/types';
import {
  isWcPulse,
  isWcSwitch,
  wcChannelLayoutValid,
} from '../../devices/commands/deviceCommandBuilder';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { isOver } from './nextRun';
import { isOldCoolerAction } from './oldCooler';
import {
  MAX_ACTIONS,
  MAX_TRIGGERS,
  type SceneAction,
  type SceneDraft,
  type SceneTrigger,
} from './sceneDraft';
import { isMockSceneRegistration, type SceneTarget, type SceneTargets } from './sceneTargets';
import { conditionFault } from './triggerTexts';

/** What keeps the draft from being saved, in words. `saved` is what the service has of it. */
export function validate(
  draft: SceneDraft,
  targets: SceneTargets,
  saved: Pick<SceneDraft, 'triggers'>,
): string[] {
  const { name, active, triggers, actions } = draft;
  const watched = triggers.flatMap((trigger) =>
    trigger.kind === 'time' ? [] : [targets[trigger.channelPk]],
  );
  const driven = actions.map((action) => ({ action, target: targets[action.channelPk] }));
  const all = [...watched, ...driven.map(({ target }) => target)];
  const isAnyAction = (test: (action: SceneAction, registration: Registration) => boolean) =>
    driven.some(({ action, target }) => target && test(action, target.registration));

  const issues: [exists: boolean, text: string][] = [
    [!name.trim(), i18n.t('sceneBuilder.needName')],
    [active && triggers.length === 0, i18n.t('sceneBuilder.needTrigger')],
    [active && isNeverStarted(triggers, targets), i18n.t('sceneBuilder.triggersLost')],
    [actions.length === 0, i18n.t('sceneBuilder.needAction')],
    [triggers.some((trigger) => isMissed(trigger, saved)), i18n.t('sceneBuilder.momentOver')],
    [triggers.length > MAX_TRIGGERS, tooManyTriggers()],
    [actions.length > MAX_ACTIONS, tooManyActions()],
    [all.some((target) => !target), i18n.t('sceneBuilder.removeUnavailableTarget')],
    [
      all.some((target) => target && isMockSceneRegistration(target.registration)),
      i18n.t('sceneBuilder.mockCannotSave'),
    ],
    [isAnyAction(isOldCoolerAction), i18n.t('sceneBuilder.coolerActionNeedsReplacement')],
    [watched.some(isPulse), i18n.t('sceneBuilder.wcPulseConditionUnavailable')],
    [isAnyAction(isBrokenWcAction), i18n.t('home.wcStateUnavailable')],
  ];
  return issues.filter(([exists]) => exists).map(([, text]) => text);
}

export const tooManyTriggers = () =>
  i18n.t('sceneBuilder.maxTriggers', { count: localizeDigits(MAX_TRIGGERS) });
export const tooManyActions = () =>
  i18n.t('sceneBuilder.maxActions', { count: localizeDigits(MAX_ACTIONS) });

/** A moment that passed before it was saved. A saved one that has run may stay. */
const isMissed = (trigger: SceneTrigger, { triggers }: Pick<SceneDraft, 'triggers'>): boolean =>
  trigger.kind === 'time' &&
  isOver(trigger) &&
  !triggers.some(
    (known) =>
      known.kind === 'time' && known.time === trigger.time && known.repeat === trigger.repeat,
  );

/** Whether each trigger has a device of the home, and none of them can ever come true. */
const isNeverStarted = (triggers: readonly SceneTrigger[], targets: SceneTargets): boolean =>
  triggers.length > 0 &&
  triggers.every((trigger) => {
    if (trigger.kind === 'time') return false;
    const target = targets[trigger.channelPk];
    // A condition on a pulse is refused in words of its own.
    return !!target && !isPulse(target) && conditionFault(trigger.condition, target) !== null;
  });

const isPulse = (target: SceneTarget | undefined): boolean =>
  !!target && isWcPulse(target.registration, target.channel.index);

const isBrokenWcAction = ({ value }: SceneAction, registration: Registration): boolean =>
  isWcSwitch(registration) &&
  !(
    wcChannelLayoutValid(registration) && [0, 1, false, true, null].some((known) => known === value)
  );
