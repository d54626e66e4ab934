import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createPanelIdleController } from './idleController';

const MINUTE = 60_000;
const settings = { enabled: true, active: true, owner: '1:authenticated', timeoutMs: 5 * MINUTE };

let controller = createPanelIdleController();
const isAsleep = () => controller.getSnapshot().sleeping;
const pass = (minutes: number) => void vi.advanceTimersByTime(minutes * MINUTE);

beforeEach(() => {
  vi.useFakeTimers();
  controller = createPanelIdleController();
  controller.configure(settings);
});
afterEach(() => void vi.useRealTimers());

describe('the idle controller of a panel', () => {
  it('sleeps a full idle time after the last touch, and again after it was woken', () => {
    pass(4);
    controller.interact();
    pass(4.9);
    expect(isAsleep()).toBe(false);
    pass(0.1);
    expect(controller.getSnapshot()).toEqual({ owner: '1:authenticated', sleeping: true });
    controller.interact();
    expect(isAsleep()).toBe(false);
    pass(5);
    expect(isAsleep()).toBe(true);
  });

  it('stays awake until the last block has gone for a full idle time', () => {
    pass(5);
    const releases = [controller.acquireBlock('dialog'), controller.acquireBlock('music')];
    expect(isAsleep()).toBe(false);
    releases[0]!();
    pass(60);
    expect(isAsleep()).toBe(false);
    releases[1]!();
    pass(4);
    // The second call must not put off the sleep.
    releases[1]!();
    pass(1);
    expect(isAsleep()).toBe(true);
  });

  it('has what was left open close when it would fall asleep, and then sleeps', () => {
    const closed: string[] = [];
    const open = (name: string) => {
      const release = controller.acquireBlock(name, () => {
        closed.push(name);
        release();
      });
    };
    open('menu');
    open('question');
    pass(4);
    controller.interact();
    pass(4.9);
    expect([closed, isAsleep()]).toEqual([[], false]);
    pass(0.1);
    expect([closed, isAsleep()]).toEqual([['question', 'menu'], true]);
  });

  it('stays awake with a question that must be answered, and sleeps once it was', () => {
    const release = controller.acquireBlock('question', () => {});
    pass(60);
    expect(isAsleep()).toBe(false);
    controller.interact();
    release();
    pass(4.9);
    expect(isAsleep()).toBe(false);
    pass(0.1);
    expect(isAsleep()).toBe(true);
  });

  it.each([
    ['another session', { owner: '2:authenticated' }],
    ['another idle time', { timeoutMs: MINUTE }],
    ['the way to the background', { active: false }],
  ])('wakes at %s, and not at the same settings once more', (_, change) => {
    pass(5);
    const listener = vi.fn();
    controller.subscribe(listener);
    controller.configure({ ...settings });
    expect(listener).not.toHaveBeenCalled();
    controller.configure({ ...settings, ...change });
    expect(isAsleep()).toBe(false);
  });

  it.each([{ enabled: false }, { active: false }])('never sleeps while %o', (change) => {
    pass(4);
    controller.configure({ ...settings, ...change });
    controller.interact();
    pass(60);
    expect(isAsleep()).toBe(false);
  });

  it.each([0, -1, Number.NaN, Infinity])(
    'keeps its idle time when told to take %d',
    (timeoutMs) => {
      controller.configure({ ...settings, timeoutMs: MINUTE });
      controller.configure({ ...settings, timeoutMs });
      pass(1);
      expect(isAsleep()).toBe(true);
    },
  );

  it('heeds a block that a listener takes while it hears of the waking', () => {
    pass(5);
    controller.subscribe(() => void controller.acquireBlock());
    controller.interact();
    pass(60);
    expect(isAsleep()).toBe(false);
  });
});
