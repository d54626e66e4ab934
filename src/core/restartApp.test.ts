import { afterEach, expect, it, vi } from 'vitest';
import { reloadApp } from '../platform/reload';
import { panelRuntime } from './panel/panelRuntime';
import { createAppRestarter, restartApp } from './restartApp';

vi.mock('../platform/reload');

afterEach(() => {
  panelRuntime.publish({ enabled: false });
  vi.mocked(reloadApp).mockClear();
});

it('happens once for reasons that come together', async () => {
  const reload = vi.fn(async () => undefined);
  const restart = createAppRestarter(reload);
  const first = restart('websocket-refresh');
  expect(restart('language-change')).toBe(first);
  expect(reload).not.toHaveBeenCalled();
  await first;
  await restart();
  expect(reload.mock.calls).toEqual([['websocket-refresh'], ['velinq-restart']]);
});

it('needs the administrator on a wall panel, unless the service asks', async () => {
  await restartApp('language-change');
  panelRuntime.publish({ enabled: true });
  expect(() => restartApp('language-change')).toThrow('PANEL_POLICY_DENIED');
  await restartApp('websocket-refresh');
  expect(vi.mocked(reloadApp).mock.calls).toEqual([['language-change'], ['websocket-refresh']]);
});
