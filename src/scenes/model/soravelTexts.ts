import {
  ALL_CURTAINS,
  allCurtainsReadiness,
  CURTAIN_COUNT,
  hasValidPaired,
  isLearned,
  isRfCommand,
  type RfCommand,
} from '../../devices/special/soravel/soravelModel';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import type { SceneAction } from './sceneDraft';
import type { SceneTarget } from './sceneTargets';
import type { Description } from './textParts';

/** Which curtain goes which way, and whether the remote has learned that. */
export function soravelActionDescription(
  { data }: SceneAction,
  { channel }: SceneTarget,
): Description {
  const { command } = data;
  const curtain = Number(data.curtain);
  const isCurtain = Number.isInteger(curtain) && curtain >= 1 && curtain <= ALL_CURTAINS;
  if (!isCurtain || !isRfCommand(command)) {
    return { text: i18n.t('soravel.sceneInvalidAction'), hasWarning: true };
  }
  const summary = i18n.t('soravel.sceneActionSummary', {
    target:
      curtain === ALL_CURTAINS
        ? i18n.t('soravel.allCurtains')
        : i18n.t('soravel.curtain', { number: localizeDigits(curtain) }),
    direction: i18n.t(`soravel.${command}`),
  });
  const { text, hasWarning } = readiness(channel.data.paired, curtain, command);
  return { text: joinParts(summary, text), hasWarning };
}

function readiness(masks: unknown, curtain: number, command: RfCommand): Description {
  if (!hasValidPaired(masks)) {
    return { text: i18n.t('soravel.sceneStateUnknownCard'), hasWarning: true };
  }
  const isGroup = curtain === ALL_CURTAINS;
  const { learned } = allCurtainsReadiness(masks, command);
  if (isGroup ? learned === 0 : !isLearned(masks[curtain - 1], command)) {
    return { text: i18n.t('soravel.sceneDirectionUnavailableCard'), hasWarning: true };
  }
  const counts = { learned: localizeDigits(learned), total: localizeDigits(CURTAIN_COUNT) };
  return {
    text: isGroup ? i18n.t('soravel.readiness', counts) : i18n.t('soravel.learned'),
    hasWarning: false,
  };
}
