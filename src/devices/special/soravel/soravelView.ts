import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import type { Tone } from '../../../theme/palettes';
import type { IconName } from '../../../ui/text/AppIcon';
import {
  ALL_CURTAINS,
  allCurtainsReadiness,
  CURTAIN_COUNT,
  isActiveStatus,
  isLearned,
  type PairedMasks,
  type RfCommand,
  type SoravelEvent,
  type SoravelRequest,
} from './soravelModel';

/** Window width from which the controls stand beside the curtains. */
export const SIDE_BY_SIDE = 760;

export const DIRECTION_ICONS: Readonly<Record<RfCommand, IconName>> = {
  up: 'keyboard-arrow-up',
  stop: 'stop',
  down: 'keyboard-arrow-down',
};

export function curtainColumns(windowWidth: number): number {
  if (windowWidth >= 1000) return 8;
  if (windowWidth >= SIDE_BY_SIDE) return 6;
  return windowWidth >= 390 ? 4 : 3;
}

export function targetLabel(target: number): string {
  return target === ALL_CURTAINS
    ? i18n.t('soravel.allCurtains')
    : i18n.t('soravel.curtain', { number: localizeDigits(target) });
}

/** Whether the curtain learned the direction; for all curtains, whether at least one of them did. */
export function targetLearned(paired: PairedMasks, target: number, command: RfCommand): boolean {
  return target === ALL_CURTAINS
    ? allCurtainsReadiness(paired, command).enabled
    : isLearned(paired[target - 1], command);
}

/** What a press on a direction asks for; null when it can ask for nothing now. */
export function directionRequest(
  paired: PairedMasks,
  selected: number,
  command: RfCommand,
  operation: SoravelEvent | null,
): SoravelRequest | null {
  if (operation && (command !== 'stop' || isLearning(operation))) return null;
  // A curtain that moves can be stopped, whoever moves it and whichever one is chosen here.
  const curtain = operation?.curtain ?? selected;
  if (targetLearned(paired, curtain, command)) return { action: 'send', curtain, command };
  return operation && curtain === ALL_CURTAINS ? { action: 'cancel' } : null;
}

export const isLearning = ({ action, status }: SoravelEvent): boolean =>
  action === 'learn' || status === 'learning';

/** Says whether the curtain learned the direction; for all curtains, how many of them did. */
export function learnedText(paired: PairedMasks, target: number, command: RfCommand): string {
  if (target !== ALL_CURTAINS) {
    const isLearned = targetLearned(paired, target, command);
    return i18n.t(isLearned ? 'soravel.learned' : 'soravel.notLearned');
  }
  return i18n.t('soravel.readiness', {
    learned: localizeDigits(allCurtainsReadiness(paired, command).learned),
    total: localizeDigits(CURTAIN_COUNT),
  });
}

export type ResultTone = Extract<Tone, 'accent' | 'success' | 'warning' | 'danger'>;

export function resultTone({ status }: Pick<SoravelEvent, 'status'>): ResultTone {
  if (isActiveStatus(status)) return 'accent';
  if (status === 'success' || status === 'cancelled') return 'success';
  return status === 'partial_success' || status === 'busy' || status === 'not_learned'
    ? 'warning'
    : 'danger';
}

/** How far a command to all curtains has come; null for every other operation. */
export function sweepProgress({ curtain, status, ...progress }: SoravelEvent) {
  if (curtain !== ALL_CURTAINS || !isActiveStatus(status)) return null;
  const whole = (value: number | undefined, otherwise: number) =>
    value !== undefined && Number.isInteger(value) ? value : otherwise;
  const loops = whole(progress.loops, 3);
  const loop = whole(progress.loop, 1);
  const total = whole(progress.total, CURTAIN_COUNT);
  const processed = Math.min(whole(progress.processed, 0), total);
  const done = (Math.max(loop, 1) - 1) * total + processed;
  const all = loops * total;
  return {
    loop,
    loops,
    processed,
    total,
    fraction: all === 0 ? 0 : Math.min(1, Math.max(0, done / all)),
  };
}

/** The curtains that a command to all of them did not reach. */
export function missingCurtains({ status, missing }: SoravelEvent): readonly number[] {
  if (status !== 'partial_success') return [];
  return missing.filter((curtain) => curtain >= 1 && curtain <= CURTAIN_COUNT);
}
