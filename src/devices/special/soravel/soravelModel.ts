import { channelVersion, olderChannelVersion } from '../../../core/model/channelVersion';
import type { MergeRule } from '../../../core/model/mergeRules';
import type { Channel, PlainRecord, VersionValue } from '../../../core/model/types';
import type { LineProblem } from '../../commands/lineAnswer';
import { mendChannelZero } from '../channelZero';

export const CURTAIN_COUNT = 32;
/** Stands for every curtain that learned the direction; no curtain has this number. */
export const ALL_CURTAINS = 33;
/** The largest command, in bytes of its JSON. */
export const MAX_PAYLOAD_BYTES = 1024;

/** The directions of a curtain, in the order in which screens show them. */
export const RF_COMMANDS = Object.freeze(['up', 'stop', 'down'] as const);
export type RfCommand = (typeof RF_COMMANDS)[number];
/** The bit of each direction in a curtain's mask of learned directions. */
export const RF_MASK = Object.freeze({ up: 1, stop: 2, down: 4 } as const);
const ALL_DIRECTIONS = RF_MASK.up | RF_MASK.stop | RF_MASK.down;

export const SORAVEL_ACTIONS = Object.freeze([
  'learn',
  'send',
  'test',
  'forget',
  'cancel',
] as const);
export type SoravelAction = (typeof SORAVEL_ACTIONS)[number];

export const ACTIVE_STATUSES = Object.freeze(['pending', 'learning', 'sending'] as const);
export const TERMINAL_STATUSES = Object.freeze([
  'success',
  'partial_success',
  'timeout',
  'failed',
  'busy',
  'not_learned',
  'cancelled',
  'client_timeout',
] as const);
export type ActiveStatus = (typeof ACTIVE_STATUSES)[number];
type TerminalStatus = (typeof TERMINAL_STATUSES)[number];
/** The last one is the app's own: the request could not be built. */
export type SoravelStatus = ActiveStatus | TerminalStatus | 'invalid_state';

/** One mask for each curtain, the first curtain first. */
export type PairedMasks = readonly number[];

export interface SoravelRequest {
  action: SoravelAction;
  curtain?: number;
  command?: RfCommand;
}

/** What the device is told. A cancel names neither curtain nor direction. */
export type SoravelCommand = SoravelRequest;

/** One operation of the device, or how it ended. */
export interface SoravelEvent extends Partial<Record<ProgressKey, number>> {
  readonly action: string;
  readonly status: SoravelStatus;
  readonly curtain?: number;
  readonly command?: RfCommand;
  /** Curtains that were not reached. */
  readonly missing: readonly number[];
  readonly version: VersionValue | null;
  /** Set where this app began the operation: no report up to this version can be about it. */
  readonly baselineVersion?: VersionValue | null;
  /** This app asked for it, and it has not left yet: no report at all can be about it. */
  readonly isWaiting?: boolean;
  /** Why a command of this app came to nothing. */
  readonly problem?: LineProblem;
}

/** Current sweep, sweeps, curtains handled in this sweep, curtains in a sweep. */
type ProgressKey = 'loop' | 'loops' | 'processed' | 'total';

export interface SoravelState {
  /** Null until valid masks were seen. */
  readonly paired: PairedMasks | null;
  readonly lastVersion: VersionValue | null;
  /** Tells a repeated report of an operation from a new one. */
  readonly lastEvent: string | null;
  readonly operation: SoravelEvent | null;
  readonly lastResult: SoravelEvent | null;
  readonly synchronized: boolean;
}

export type CurtainBadge = 'empty' | 'partial' | 'complete';

export const isRfCommand = (value: unknown): value is RfCommand => isOneOf(RF_COMMANDS, value);

export const isActiveStatus = (value: unknown): value is ActiveStatus =>
  isOneOf(ACTIVE_STATUSES, value);

export function hasValidPaired(value: unknown): value is PairedMasks {
  return (
    Array.isArray(value) &&
    value.length === CURTAIN_COUNT &&
    value.every((mask) => isWhole(mask, 0, ALL_DIRECTIONS))
  );
}

export function assertPaired(value: unknown): PairedMasks {
  if (hasValidPaired(value)) return value;
  throw new Error('paired must contain exactly 32 integer masks from 0 to 7');
}

export function isLearned(mask: number | undefined, command: unknown): boolean {
  return isRfCommand(command) && ((mask ?? 0) & RF_MASK[command]) !== 0;
}

export function curtainBadge(mask: number | undefined): CurtainBadge {
  if (!mask) return 'empty';
  return mask === ALL_DIRECTIONS ? 'complete' : 'partial';
}

export function pairedCounts(paired: unknown): Record<CurtainBadge, number> {
  const counts = { empty: 0, partial: 0, complete: 0 };
  for (const mask of assertPaired(paired)) counts[curtainBadge(mask)] += 1;
  return counts;
}

/** How many curtains would move. One is enough for a command to all of them. */
export function allCurtainsReadiness(paired: unknown, command: unknown) {
  const masks = assertPaired(paired);
  if (!isRfCommand(command)) throw new Error('invalid RF command');
  const learned = masks.filter((mask) => isLearned(mask, command)).length;
  const complete = learned === CURTAIN_COUNT;
  return {
    learned,
    missing: CURTAIN_COUNT - learned,
    enabled: learned > 0,
    complete,
    partial: learned > 0 && !complete,
  };
}

export function buildSoravelCommand(
  paired: unknown,
  { action, curtain, command }: SoravelRequest,
): SoravelCommand {
  if (action !== 'cancel') assertPaired(paired);
  if (!isOneOf(SORAVEL_ACTIONS, action)) throw new Error('invalid Soravel action');
  const result = action === 'cancel' ? { action } : { action, ...target(action, curtain, command) };
  // Every character in it takes one byte.
  if (JSON.stringify(result).length > MAX_PAYLOAD_BYTES) {
    throw new Error('Soravel command exceeds transport limit');
  }
  return result;
}

function target(action: SoravelAction, curtain: unknown, command: unknown) {
  const last = action === 'send' || action === 'test' ? ALL_CURTAINS : CURTAIN_COUNT;
  if (!isWhole(curtain, 1, last)) throw new Error('invalid curtain target');
  if (!isRfCommand(command)) throw new Error('invalid RF command');
  return { curtain, command };
}

/** Whether the event tells of this operation, and not of an earlier or another one. */
export function operationMatches(
  operation: SoravelEvent | null | undefined,
  event: SoravelEvent | null | undefined,
): boolean {
  if (!operation || !event || operation.isWaiting || operation.action !== event.action)
    return false;
  const baseline = channelVersion(operation.baselineVersion);
  const version = channelVersion(event.version);
  if (baseline !== null && (version === null || version <= baseline)) return false;
  if (olderChannelVersion(event.version, operation.version)) return false;
  if (event.action === 'cancel') return true;
  return event.curtain === operation.curtain && event.command === operation.command;
}

export function initialSoravelState(channel: Channel | null | undefined): SoravelState {
  const paired = channel?.data['paired'];
  const version = channel?.version ?? null;
  const synchronized = hasValidPaired(paired);
  return {
    paired: synchronized ? [...paired] : null,
    lastVersion: channelVersion(version) === null ? null : version,
    lastEvent: null,
    operation: null,
    lastResult: null,
    synchronized,
  };
}

/**
 * The state after a report; the very same record when the report is ignored. What was not reported
 * live (`fresh`) may tell of an operation that is long over: it is only noted.
 */
export function acceptSoravelState(
  state: SoravelState,
  channel: Channel,
  { fresh = true }: { fresh?: boolean } = {},
): SoravelState {
  const data: PlainRecord = channel.data ?? {};
  const { paired, action } = data;
  const version = channel.version ?? null;
  if (!hasValidPaired(paired)) return state;
  if (version !== null && channelVersion(version) === null) return state;
  if (olderChannelVersion(version, state.lastVersion)) return state;

  const next: SoravelState = {
    ...state,
    paired: [...paired],
    synchronized: true,
    lastVersion: version ?? state.lastVersion,
  };
  if (typeof action !== 'string' || !action || action === 'state') return next;
  const lastEvent = eventKey(data, version);
  if (!fresh) return state.operation ? next : { ...next, lastEvent };
  if (lastEvent === state.lastEvent) return next;
  return applyEvent({ ...next, lastEvent }, readEvent(data, action, version));
}

const EVENT_KEYS = [
  'action',
  'status',
  'curtain',
  'command',
  'loop',
  'loops',
  'processed',
  'total',
  'missing',
];

function eventKey(data: PlainRecord, version: VersionValue | null): string {
  return JSON.stringify([String(channelVersion(version)), ...EVENT_KEYS.map((key) => data[key])]);
}

/** Null for a status that the app does not know. */
function readEvent(
  data: PlainRecord,
  action: string,
  version: VersionValue | null,
): SoravelEvent | null {
  const { status, command, missing } = data;
  if (!isActiveStatus(status) && !isOneOf(TERMINAL_STATUSES, status)) return null;
  const number = (key: string) => (typeof data[key] === 'number' ? data[key] : undefined);
  return {
    action,
    status,
    curtain: number('curtain'),
    command: isRfCommand(command) ? command : undefined,
    loop: number('loop'),
    loops: number('loops'),
    processed: number('processed'),
    total: number('total'),
    missing: Array.isArray(missing) ? missing.filter((curtain) => typeof curtain === 'number') : [],
    version,
  };
}

function applyEvent(state: SoravelState, event: SoravelEvent | null): SoravelState {
  const { operation } = state;
  if (!event || (operation && !operationMatches(operation, event))) return state;
  if (!isActiveStatus(event.status)) return { ...state, operation: null, lastResult: event };
  const began =
    operation && 'baselineVersion' in operation
      ? { ...event, baselineVersion: operation.baselineVersion }
      : event;
  return { ...state, operation: began, lastResult: null };
}

/** A malformed report must not take away what the group has learned. */
export const mergeSoravelRegistration: MergeRule = (held, _news, merged) =>
  mendChannelZero(held, merged, (before, after) =>
    hasValidPaired(before.data['paired']) && !hasValidPaired(after.data['paired']) ? before : after,
  );

/** What the card shows. */
export function soravelSummary(paired: unknown) {
  const ready = hasValidPaired(paired);
  const counts = ready ? pairedCounts(paired) : { empty: CURTAIN_COUNT, partial: 0, complete: 0 };
  return {
    ...counts,
    ready,
    total: CURTAIN_COUNT,
    configured: counts.complete + counts.partial,
  };
}

function isWhole(value: unknown, least: number, most: number): value is number {
  return Number.isInteger(value) && Number(value) >= least && Number(value) <= most;
}

function isOneOf<T>(list: readonly T[], value: unknown): value is T {
  const values: readonly unknown[] = list;
  return values.includes(value);
}
