import { beforeEach, expect, it, vi } from 'vitest';
import { createReachability, type Reachable } from './reachability';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

function createService() {
  const service = { answers: true as boolean | 'never', asked: 0, heard: [] as Reachable[] };
  const reachability = createReachability(
    (signal) => {
      service.asked += 1;
      if (service.answers !== 'never') return Promise.resolve(service.answers);
      return new Promise((_, reject) => {
        signal.addEventListener('abort', () => reject(new Error('aborted')));
      });
    },
    (reachable) => service.heard.push(reachable),
  );
  return { service, reachability };
}

it('notices when the service goes and when it is back', async () => {
  const { service, reachability } = createService();
  reachability.follow(true);
  await vi.advanceTimersByTimeAsync(0);
  expect(service.heard).toEqual([true]);

  service.answers = 'never';
  await vi.advanceTimersByTimeAsync(30_000);
  expect(service.heard).toEqual([true, false]);

  service.answers = true;
  await vi.advanceTimersByTimeAsync(13_000);
  expect(service.heard).toEqual([true, false, true]);
});

it('takes anything that the service says for an answer, while a question is lost', async () => {
  const { service, reachability } = createService();
  reachability.hear();
  reachability.follow(true);
  await vi.advanceTimersByTimeAsync(0);
  service.answers = 'never';
  await vi.advanceTimersByTimeAsync(25_000);
  reachability.hear();
  await vi.advanceTimersByTimeAsync(19_000);
  expect(service).toMatchObject({ asked: 2, heard: [true] });
  await vi.advanceTimersByTimeAsync(12_000);
  expect(service.heard).toEqual([true, false]);
});

it('gives another network the benefit of the doubt, and asks it at once', async () => {
  const { service, reachability } = createService();
  service.answers = false;
  reachability.follow(true);
  await vi.advanceTimersByTimeAsync(0);
  service.answers = true;
  reachability.follow(true);
  expect(service.heard).toEqual([false, null]);
  await vi.advanceTimersByTimeAsync(0);
  expect(service.heard).toEqual([false, null, true]);
});

it('asks nothing without a network, and drops an answer that comes too late', async () => {
  const { service, reachability } = createService();
  reachability.follow(true);
  reachability.follow(false);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(service).toMatchObject({ asked: 1, heard: [] });
});
