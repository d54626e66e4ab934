import { expect, it, vi } from 'vitest';
import { createManualRestart } from './manualRestart';

function pressed(agrees: boolean, restart = async () => {}) {
  const button = createManualRestart();
  let answer = () => {};
  const ports = {
    confirm: vi.fn(() => new Promise<boolean>((resolve) => (answer = () => resolve(agrees)))),
    restart: vi.fn(restart),
    onFailure: vi.fn(),
  };
  const run = button.run(ports);
  return { button, ports, run, answer: () => answer() };
}

it('restarts once when the person agrees, however often the button is pressed', async () => {
  const { button, ports, run, answer } = pressed(true);
  await button.run(ports);
  expect(ports.confirm).toHaveBeenCalledOnce();
  expect(button.getSnapshot()).toBe(true);
  answer();
  await run;
  expect(ports.restart).toHaveBeenCalledOnce();
  expect(button.getSnapshot()).toBe(false);
});

it('says when it may not restart any more', async () => {
  const { ports, run, answer } = pressed(true, () => Promise.reject(new Error('locked')));
  answer();
  await run;
  expect(ports.onFailure).toHaveBeenCalledOnce();
});

it.each([
  ['the person declines', false, false],
  ['the button has gone meanwhile', true, true],
])('does nothing when %s', async (_, agrees, closes) => {
  const { button, ports, run, answer } = pressed(agrees);
  if (closes) button.open()();
  answer();
  await run;
  expect(ports.restart).not.toHaveBeenCalled();
  expect(ports.onFailure).not.toHaveBeenCalled();
});
