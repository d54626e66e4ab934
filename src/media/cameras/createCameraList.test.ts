import { beforeEach, expect, it, vi } from 'vitest';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { createCameraList } from './createCameraList';
import type { ListedCamera } from './createCameraRepository';
import { panelCameraRepository } from './panelCameraRepository';

vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');

const door: ListedCamera = { id: 1, name: 'Door', revision: 'a' };
const garden: ListedCamera = { id: 2, name: 'Garden', revision: 'b' };
const read = vi.spyOn(panelCameraRepository, 'list');
let list = createCameraList();

beforeEach(() => {
  panelRuntime.publish({ enabled: true });
  list = createCameraList();
});

it('keeps the camera on the screen as long as it exists', async () => {
  read.mockResolvedValueOnce([door, garden]);
  await list.load('5');
  list.select(door);
  const renamed = { id: '1', name: 'Front door', revision: 'c' };
  read.mockResolvedValueOnce([renamed]);
  await list.load('5');
  expect(list.getSnapshot().selected).toBe(renamed);
  read.mockResolvedValueOnce([garden]);
  await list.load('5');
  expect(list.getSnapshot()).toMatchObject({ cameras: [garden], selected: null });
});

it('drops a reading that was overtaken, called off or asked for under another policy', async () => {
  let answer = (_cameras: ListedCamera[]) => {};
  read.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const late = list.load('5');
  read.mockResolvedValueOnce([garden]);
  await list.load('5');
  answer([door]);
  await late;
  expect(list.getSnapshot().cameras).toEqual([garden]);

  read.mockRejectedValue(new Error('CAMERA_STORAGE'));
  const left = list.load('5');
  list.cancel();
  await left;
  const asked = list.load('5');
  panelRuntime.publish({ policyGeneration: panelRuntime.capture().policyGeneration + 1 });
  await asked;
  expect(list.getSnapshot().failed).toBe(false);
  await list.load('5');
  expect(list.getSnapshot().failed).toBe(true);
});
