import type { Cloud } from '../cloud.ts';
import type { Channel, ChannelData, Installed } from '../records.ts';
import type { Command } from './accept.ts';
import { later, reportAs, stop } from './reports.ts';

const MASKS = { up: 1, stop: 2, down: 4 };
const ALL_CURTAINS = 33;
const LOOPS = 3;
const TOTAL = 32;
/** Curtains between two reports of a sweep. */
const STRIDE = 16;
const STEP_MS = 1000;
const LEARNED_MS = 3000;
const NOT_HEARD_MS = 30_000;

type Direction = keyof typeof MASKS;

interface Order {
  action: 'learn' | 'forget' | 'send' | 'test';
  curtain: number;
  command: Direction;
}

const ACTIONS: readonly Order['action'][] = ['learn', 'forget', 'send', 'test'];

function isDirection(value: unknown): value is Direction {
  return typeof value === 'string' && Object.hasOwn(MASKS, value);
}

function readOrder({ data, manages }: Command): Order | string {
  const action = ACTIONS.find((name) => name === data.action);
  if (!action) return 'unknown action';
  const managing = action === 'learn' || action === 'forget';
  const { curtain, command } = data;
  const last = managing ? TOTAL : ALL_CURTAINS;
  if (!Number.isInteger(curtain) || Number(curtain) < 1 || Number(curtain) > last) {
    return 'curtain out of range';
  }
  if (!isDirection(command)) return 'command out of range';
  if (managing && !manages) return `${action} not allowed`;
  return { action, curtain: Number(curtain), command };
}

/** Everything that the group does to one channel on behalf of an order. */
interface Work {
  cloud: Cloud;
  installed: Installed;
  channel: Channel;
}

export function takeCurtainGroupCommand(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  command: Command,
): string | void {
  if (channel.index !== 0) return 'no such channel';
  const work = { cloud, installed, channel };
  if (command.data.action === 'cancel') return cancel(work);
  const order = readOrder(command);
  if (typeof order === 'string') return order;
  const running = installed.operation;
  if (running) {
    const stopsSweep = running.curtain === ALL_CURTAINS && order.command === 'stop';
    if (!stopsSweep || order.action === 'learn' || order.action === 'forget') {
      tell(work, { ...order, status: 'busy' });
      return;
    }
    abandon(work);
  }
  begin(work, order);
}

/** One report. The operation's own keys are never stored: an old result would come back later. */
function tell({ cloud, installed, channel }: Work, event: ChannelData): ChannelData {
  const data = { paired: channel.data.paired, ...event };
  channel.version++;
  reportAs(cloud, installed, channel, data);
  return data;
}

function progress(work: Work, event: ChannelData) {
  work.installed.operation = tell(work, event);
}

function finish(work: Work, event: ChannelData) {
  stop(work.installed, 'operation');
  work.installed.operation = null;
  tell(work, event);
}

function next(work: Work, delayMs: number, step: () => void) {
  later(work.cloud, work.installed, 'operation', delayMs, step);
}

/** Ends the running operation under its own name, so that everyone who follows it sees its end. */
function abandon(work: Work) {
  const { paired: _paired, ...running } = work.installed.operation ?? {};
  finish(work, { ...running, status: 'cancelled' });
}

function cancel(work: Work) {
  if (work.installed.operation) abandon(work);
  finish(work, { action: 'cancel', status: 'cancelled' });
}

function begin(work: Work, order: Order) {
  const { stepMs = STEP_MS } = work.installed.conduct.outcome;
  if (order.action === 'learn') return learn(work, order);
  if (order.action === 'forget') {
    setBit(work.channel, order, false);
    return finish(work, { ...order, status: 'success' });
  }
  if (!knows(work.channel, order)) return finish(work, { ...order, status: 'not_learned' });
  if (order.curtain === ALL_CURTAINS) return sweep(work, order, stepMs, 0);
  progress(work, { ...order, status: 'sending' });
  return next(work, stepMs, () => finish(work, { ...order, status: 'success' }));
}

function learn(work: Work, order: Order) {
  const { learn: ending, stepMs } = work.installed.conduct.outcome;
  const fails = ending === 'timeout';
  progress(work, { ...order, status: 'learning' });
  next(work, stepMs ?? (fails ? NOT_HEARD_MS : LEARNED_MS), () => {
    if (!fails) setBit(work.channel, order, true);
    finish(work, { ...order, status: fails ? 'timeout' : 'success' });
  });
}

/** `sent` counts the curtains of all loops so far. */
function sweep(work: Work, order: Order, stepMs: number, sent: number) {
  if (sent === LOOPS * TOTAL) {
    const { missing = [] } = work.installed.conduct.outcome;
    const end = missing.length > 0 ? { status: 'partial_success', missing } : { status: 'success' };
    return finish(work, { ...order, ...end });
  }
  progress(work, {
    ...order,
    status: 'sending',
    loop: Math.floor(sent / TOTAL) + 1,
    loops: LOOPS,
    processed: sent % TOTAL,
    total: TOTAL,
  });
  return next(work, stepMs, () => sweep(work, order, stepMs, sent + STRIDE));
}

function masksOf(channel: Channel): number[] {
  return Array.isArray(channel.data.paired) ? channel.data.paired.map(Number) : [];
}

function knows(channel: Channel, { curtain, command }: Order): boolean {
  const masks = masksOf(channel);
  const asked = curtain === ALL_CURTAINS ? masks : [masks[curtain - 1] ?? 0];
  return asked.some((mask) => (mask & MASKS[command]) !== 0);
}

function setBit(channel: Channel, { curtain, command }: Order, learned: boolean) {
  const paired = masksOf(channel);
  const mask = paired[curtain - 1] ?? 0;
  paired[curtain - 1] = learned ? mask | MASKS[command] : mask & ~MASKS[command];
  channel.data = { ...channel.data, paired };
}
