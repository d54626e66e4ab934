import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ResourceId } from '../model/types';
import { createFakeChance } from '../shapes/fakeChance';
import { createLifeSign } from './lifeSign';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const LAMP = 1;
const HEATER = 2;

/** An open connection to a home in which nobody answers by himself. */
const connect = (...devices: ResourceId[]) => connectTo(devices);

function connectTo(devices: readonly ResourceId[]) {
  const started = performance.now();
  const log: [seconds: number, what: ResourceId | string][] = [];
  const note = (what: ResourceId | string) =>
    log.push([Math.round((performance.now() - started) / 1000), what]);
  const ask = vi.fn((_: ResourceId) => true);
  const doubt = vi.fn();
  const sign = createLifeSign({
    devices: () => devices,
    ask: (device) => ask(device) && !!note(device),
    doubt,
    onChange: (isAnswering) => note(isAnswering ? 'answers' : 'overdue'),
    onDead: (isWaiting) => {
      note(isWaiting ? 'replaced' : 'dead');
      sign.stop();
    },
  });
  sign.start();
  return { sign, ask, doubt, log };
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
/** No timer runs meanwhile. */
const sleep = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

describe('a connection', () => {
  it('costs nothing while frames arrive, and one question after each 30 s without', async () => {
    const { sign, log } = connect(LAMP);
    sign.hear(LAMP);
    for (let count = 0; count < 10; count += 1) {
      await pass(29);
      sign.hear();
    }
    expect(log).toEqual([]);
    await pass(31);
    sign.hear(LAMP);
    await pass(31);
    expect(log).toEqual([
      [320, LAMP],
      [351, LAMP],
    ]);
  });

  it.each([1500, 2500, 5000])(
    'that always takes %i ms to answer has the home read once, not for ever',
    async (time) => {
      const { sign, ask, doubt } = connect(LAMP);
      ask.mockImplementation(() => !!setTimeout(() => sign.hear(LAMP), time));
      sign.hear(LAMP);
      await pass(600);
      expect(ask.mock.calls.length).toBeGreaterThan(10);
      expect(doubt).toHaveBeenCalledOnce();
    },
  );

  it.each([
    [[LAMP, HEATER], LAMP, HEATER],
    [[LAMP], LAMP, LAMP],
  ])('is dead when %j answered before, and now %i and %i do not', async (home, first, second) => {
    const { sign, log } = connect(...home);
    home.forEach(sign.hear);
    sign.start();
    await pass(100);
    expect(log).toEqual([
      [30, first],
      [33, 'overdue'],
      [40, second],
      [50, 'dead'],
    ]);
  });

  it('has the home read when nobody in it has ever answered', async () => {
    const { doubt, log } = connect(LAMP);
    await pass(39);
    expect(doubt).not.toHaveBeenCalled();
    await pass(2);
    expect(doubt).toHaveBeenCalledOnce();
    expect(log).toEqual([
      [30, LAMP],
      [40, LAMP],
    ]);
  });

  it('lives when anything at all arrives, however late', async () => {
    const { sign, log } = connect(LAMP);
    sign.hear(LAMP);
    await pass(49);
    sign.hear();
    expect(log.at(-1)).toEqual([49, 'answers']);
    await pass(29);
    expect(log.at(-1)).toEqual([49, 'answers']);
  });

  it('is not judged by a device that never answered, nor by one that may not be asked', async () => {
    const { sign, ask, log } = connect(LAMP, HEATER);
    await pass(59);
    expect(log).toEqual([
      [30, LAMP],
      [40, HEATER],
      [50, LAMP],
    ]);
    sign.hear(HEATER);
    ask.mockReturnValue(false);
    await pass(1000);
    expect(log).toHaveLength(3);
  });

  it('is given up when nobody at all ever answers, and less often when the next one is no better', async () => {
    const { sign, log } = connect(LAMP, HEATER);
    await pass(300);
    sign.start();
    await pass(300);
    const deaths = log.filter(([, what]) => what === 'dead');
    expect(deaths.map(([seconds]) => seconds)).toEqual([90, 300 + 150]);
  });

  it('is not judged by a device that stays silent while others answer', async () => {
    const { sign, log } = connect(LAMP, HEATER);
    sign.hear(LAMP);
    sign.hear(HEATER);
    await pass(41);
    sign.hear(HEATER);
    await pass(31);
    expect(log.slice(2)).toEqual([
      [40, HEATER],
      [41, 'answers'],
      [71, HEATER],
    ]);
  });

  it('is asked about at once after a sleep, which is no silence', async () => {
    const { sign, log } = connect(LAMP);
    sign.hear(LAMP);
    await pass(31);
    sleep(8 * 3600);
    await pass(10);
    expect(log).toEqual([
      [30, LAMP],
      [32, LAMP],
      [35, 'overdue'],
    ]);
    sign.hear(LAMP);
    sleep(60);
    await pass(21);
    expect(log.slice(3)).toEqual([
      [41, 'answers'],
      [42, LAMP],
      [51, 'overdue'],
      [52, LAMP],
      [62, 'dead'],
    ]);
  });
});

describe('after a command that went unanswered', () => {
  const PRESSED = 3;

  it('the service is asked at once when nothing arrived since, the device itself last', async () => {
    const { sign, log } = connect(PRESSED, LAMP);
    sign.hear(LAMP);
    sign.hear(PRESSED);
    await pass(1);
    const pressed = performance.now();
    await pass(5);
    const answer = sign.isAnswering(PRESSED, pressed);
    expect(log).toEqual([[6, LAMP]]);
    sign.hear(LAMP);
    await expect(answer).resolves.toBe(true);
    await expect(sign.isAnswering(PRESSED, pressed)).resolves.toBe(true);
    expect(log).toHaveLength(1);
  });

  it('a dead connection says so within 3 s, and is replaced at once', async () => {
    const { sign, log } = connect(PRESSED);
    await pass(5);
    const answer = vi.fn();
    void sign.isAnswering(PRESSED, performance.now()).then(answer);
    await pass(3);
    expect(answer).toHaveBeenCalledWith(false);
    expect(log).toEqual([
      [5, PRESSED],
      [8, 'overdue'],
      [8, 'replaced'],
    ]);
  });

  it('the home is read first: devices that were lost with a right keep silent for good', async () => {
    const home = [PRESSED, HEATER, LAMP];
    const { sign, log, doubt } = connectTo(home);
    home.forEach(sign.hear);
    await pass(5);
    const answer = sign.isAnswering(PRESSED, performance.now());
    doubt.mockImplementation(() => void home.splice(0, 2));
    await pass(2);
    expect(log).toEqual([
      [5, HEATER],
      [6, LAMP],
      [7, LAMP],
    ]);
    sign.hear(LAMP);
    await expect(answer).resolves.toBe(true);
  });

  it('a sleep only delays the verdict', async () => {
    const { sign } = connect(LAMP);
    const answer = vi.fn();
    void sign.isAnswering(PRESSED, performance.now()).then(answer);
    await pass(2);
    sleep(60);
    await pass(4);
    expect(answer).toHaveBeenCalledWith(false);
  });

  it.each<[string, (test: ReturnType<typeof connect>) => void]>([
    ['nobody may be asked', ({ ask }) => ask.mockReturnValue(false)],
    ['the connection is closed', ({ sign }) => sign.stop()],
    ['there is another connection', ({ sign }) => sign.start()],
  ])('the device is not to blame when %s', async (_, happen) => {
    const test = connect();
    const pressed = performance.now();
    await pass(5);
    happen(test);
    await expect(test.sign.isAnswering(PRESSED, pressed)).resolves.toBe(false);
  });
});

describe('what the service does not answer', () => {
  it('has arrived once a device answers that was asked after it', async () => {
    const { sign, log } = connect(LAMP, HEATER);
    sign.hear(HEATER);
    const hasArrived = vi.fn();
    void sign.hasArrived().then(hasArrived);
    await pass(0.1);
    // This report was on its way already, and the connection may have died behind it.
    sign.hear(LAMP);
    await pass(0.1);
    expect(hasArrived).not.toHaveBeenCalled();
    sign.hear(HEATER);
    await pass(0);
    expect([log, hasArrived.mock.calls]).toEqual([[[0, HEATER]], [[true]]]);
  });

  it('has arrived when anybody speaks later, while the one who was asked keeps silent', async () => {
    const { sign, log } = connect(LAMP, HEATER);
    sign.hear(HEATER);
    const hasArrived = sign.hasArrived();
    await pass(2);
    sign.hear(LAMP);
    await expect(hasArrived).resolves.toBe(true);
    expect(log).toEqual([
      [0, HEATER],
      [1, LAMP],
    ]);
  });

  it('gets a new connection at once when an answer was overdue before it was sent', async () => {
    const { sign, log } = connect(LAMP);
    sign.hear(LAMP);
    await pass(34);
    await expect(sign.hasArrived()).resolves.toBe(false);
    expect(log.at(-1)).toEqual([34, 'replaced']);
  });

  it.each([
    ['is only slow', 0],
    ['is slow, while other news arrive', 5800],
  ])('does not replace a connection again and again that %s', async (_, rhythm) => {
    const { sign, ask, log } = connect(LAMP);
    let opened = 0;
    ask.mockImplementation(() => {
      const connection = opened;
      return !!setTimeout(() => connection === opened && sign.hear(LAMP), 5000);
    });
    await expect(Promise.all([sign.hasArrived(), pass(3)])).resolves.toContain(false);
    opened += 1;
    sign.start();
    const news = rhythm ? setInterval(() => sign.hear(), rhythm) : undefined;
    for (let press = 0; press < 20; press += 1) {
      await pass(7);
      const pressed = performance.now();
      const hasArrived = sign
        .hasArrived()
        .then((arrived) => [arrived, performance.now() - pressed]);
      await pass(6);
      await expect(hasArrived).resolves.toEqual([true, 5000]);
    }
    clearInterval(news);
    expect(log.filter(([, what]) => what === 'replaced')).toHaveLength(1);
  });

  it('is not said to have arrived in a home without devices', async () => {
    const { sign, log } = connect();
    await expect(sign.hasArrived()).resolves.toBe(false);
    expect(log).toEqual([]);
  });
});

it('never gives up a connection that works, and always one that does not', async () => {
  const { seed, roll } = createFakeChance();
  let opened = 0;
  let works = true;
  let heardAt = 0;
  let silentSeconds = 0;
  let isKnown = false;
  let deaths = 0;
  /** When somebody began to wait for a verdict. */
  const waiting = new Set<number>();

  function hear(device: number): void {
    heardAt = performance.now();
    isKnown = true;
    sign.hear(device);
  }
  function open(): void {
    opened += 1;
    works = true;
    silentSeconds = 0;
    sign.start();
  }
  const sign = createLifeSign({
    devices: () => [0, 1, 2],
    ask(device) {
      const isSent = roll(10) > 0;
      const connection = opened;
      const answer = () => works && connection === opened && hear(Number(device));
      if (isSent && works) setTimeout(answer, roll(9000));
      return isSent;
    },
    doubt: () => undefined,
    onChange: () => undefined,
    onDead(isWaiting) {
      // Answers that take longer than anybody waits are worth one try with another connection.
      expect(works && !isWaiting, `seed ${seed}`).toBe(false);
      deaths += 1;
      open();
    },
  });
  const happenings: (() => void)[] = [
    () => works && hear(roll(3)),
    () => void (works &&= roll(4) > 0),
    () => roll(10) || open(),
    () => {
      silentSeconds = 0;
      sleep(10 + roll(10_000));
    },
    () => {
      const asked = performance.now();
      const since = asked - roll(6000);
      const connection = opened;
      waiting.add(asked);
      void sign.isAnswering(roll(3), since).then((isAnswering) => {
        waiting.delete(asked);
        if (isAnswering) expect([heardAt >= since, opened]).toEqual([true, connection]);
      });
    },
  ];
  open();
  for (let step = 0; step < 5000; step += 1) {
    happenings[roll(happenings.length * 3)]?.();
    const seconds = roll(12);
    await pass(seconds);
    silentSeconds = works || !isKnown ? 0 : silentSeconds + seconds;
    expect(silentSeconds, `seed ${seed}, step ${step}`).toBeLessThan(110);
    // A sleep takes no time, but the question is put anew after it.
    const longest = performance.now() - Math.min(...waiting, performance.now());
    expect(longest, `seed ${seed}, step ${step}`).toBeLessThan(20_000);
  }
  expect(deaths).toBeGreaterThan(50);
});
