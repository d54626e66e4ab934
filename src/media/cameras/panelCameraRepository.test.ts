import { beforeEach, describe, expect, it, vi } from 'vitest';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { defaultPolicy } from '../../core/panel/policy';
import { storage } from '../../core/storage/storage';
import { entries, writeEntry } from '../../platform/__mocks__/dataStore';
import { removeSecret, secrets, writeSecret } from '../../platform/__mocks__/secureStore';
import { panelCameraRepository as repository } from './panelCameraRepository';

vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');

const HOME = '5';
const LIST = 'panel.ORIVAN.cameras.5';
const url = 'rtsp://admin:secret@door';

const owner = () => panelRuntime.captureAdmin();
const confirmed = (home = HOME) => ({ ...owner(), confirmedHomeID: home });
const names = async () => (await repository.list(HOME, owner())).map(({ name }) => name);
const save = (name: string, id?: string | number) =>
  repository.save(HOME, { id, name, url }, owner());
const putLegacy = async (id: number, name = `Camera ${id}`, address: unknown = url) => {
  await storage.data.set(`ip-camera${id}`, { value: { id, name } });
  await storage.secure.set(`ip-camera${id}`, address);
};

beforeEach(() => {
  entries.clear();
  secrets.clear();
  panelRuntime.publish({
    enabled: true,
    status: 'ready',
    config: defaultPolicy(HOME),
    adminUnlocked: true,
    foreground: true,
    sleeping: false,
  });
});

describe('a list', () => {
  it('is empty at first, and moves an edited camera to its end under a new secret key', async () => {
    expect(await names()).toEqual([]);
    const [door] = await Promise.all([save(' Door '), save('Garden')]);
    const [before] = secrets.keys();
    await save('Front door', door.id);
    expect(await names()).toEqual(['Garden', 'Front door']);
    expect(secrets.size).toBe(2);
    expect(secrets.has(before ?? '')).toBe(false);
    expect(await repository.url(HOME, door.id, owner())).toBe(url);
    expect([...entries.values()].join()).not.toContain('secret@');

    await repository.remove(HOME, door.id, owner());
    expect([await names(), secrets.size]).toEqual([['Garden'], 1]);
    await expect(repository.url(HOME, door.id, owner())).rejects.toThrow('CAMERA_STORAGE');
  });

  const entry = { id: 5, name: 'Door', secretRef: 'panel.ORIVAN.5.x' };
  it.each([
    ['another version', { version: 2, cameras: [] }],
    ['an address in it', { version: 1, cameras: [{ ...entry, url }] }],
    ['one id twice', { version: 1, cameras: [entry, { ...entry, id: '5' }] }],
    [
      "another home's secret",
      { version: 1, cameras: [{ ...entry, secretRef: 'panel.ORIVAN.6.x' }] },
    ],
    ['a blank name', { version: 1, cameras: [{ ...entry, name: ' ' }] }],
  ])('with %s is neither read nor overwritten', async (_, stored) => {
    await storage.data.set(LIST, stored);
    await expect(names()).rejects.toThrow('CAMERA_STORAGE');
    await expect(save('New')).rejects.toThrow('CAMERA_STORAGE');
    expect(await storage.data.get(LIST)).toEqual(stored);
  });

  it('that cannot be written leaves no address behind, and the old one in force', async () => {
    const { id } = await save('Door');
    writeEntry.mockRejectedValueOnce(new Error('full'));
    await expect(
      repository.save(HOME, { id, name: 'Door', url: 'http://new' }, owner()),
    ).rejects.toThrow('full');
    expect(secrets.size).toBe(1);
    expect(await repository.url(HOME, id, owner())).toBe(url);
  });

  it('keeps a camera whose address cannot be deleted', async () => {
    const { id } = await save('Door');
    removeSecret.mockRejectedValueOnce(new Error('locked'));
    await expect(repository.remove(HOME, id, owner())).rejects.toThrow('locked');
    expect(await names()).toEqual(['Door']);
  });

  it('takes no camera without a name or a valid address', async () => {
    await expect(save(' ')).rejects.toThrow('INVALID_CAMERA');
    await expect(save('Door', 'a/b')).rejects.toThrow('INVALID_CAMERA');
    await expect(repository.save(HOME, { name: 'Door', url: 'ftp://x' }, owner())).rejects.toThrow(
      'INVALID_CAMERA',
    );
    expect([entries.size, secrets.size]).toEqual([0, 0]);
  });
});

describe('who asks', () => {
  it.each([
    ['asleep', { sleeping: true }],
    ['in the background', { foreground: false }],
    ['on another home', { config: defaultPolicy('6') }],
    ['under another policy', { policyGeneration: -1 }],
    [
      'without the feature',
      {
        config: {
          ...defaultPolicy(HOME),
          features: { ...defaultPolicy().features, cameras: false },
        },
      },
    ],
  ])('sees nothing %s', async (_, change) => {
    const { id } = await save('Door');
    const asked = owner();
    panelRuntime.publish(change);
    await expect(repository.list(HOME, asked)).rejects.toThrow('PANEL_POLICY_DENIED');
    await expect(repository.url(HOME, id, asked)).rejects.toThrow('PANEL_POLICY_DENIED');
  });

  it('changes nothing once the administrator was locked, not even half', async () => {
    writeSecret.mockImplementationOnce(async (name, value) => {
      secrets.set(name, value);
      panelRuntime.lock();
    });
    await expect(save('Door')).rejects.toThrow('PANEL_POLICY_DENIED');
    expect([entries.size, secrets.size]).toEqual([0, 0]);
  });
});

describe('cameras of earlier versions', () => {
  it('are listed and imported once, also into a home that the panel does not show', async () => {
    await putLegacy(1, ' Door ');
    await storage.data.set('ip-camera2', { value: { id: 2, name: 'Old form', url } });
    await putLegacy(3, ' ');
    await putLegacy(4, 'Garden', 'nowhere');
    const candidates = await repository.legacy('6', confirmed('6'));
    expect(candidates.map(({ name }) => name)).toEqual(['Door', 'Old form']);
    await expect(repository.legacy('6', confirmed())).rejects.toThrow('PANEL_POLICY_DENIED');

    const keys = ['ip-camera1', 'ip-camera4', 'ip-camera2', 'ip-camera1', 'ip-camera9', 'policy'];
    const result = await repository.migrate('6', keys, confirmed('6'));
    expect(result).toEqual({ ok: false, failed: ['ip-camera4', 'policy'] });
    expect([...entries.keys()].toSorted()).toEqual([
      'ip-camera3',
      'ip-camera4',
      'panel.ORIVAN.cameras.6',
    ]);
    expect([...entries.values()].join()).not.toContain('secret@');

    panelRuntime.publish({ config: defaultPolicy('6') });
    expect(await repository.list('6', owner())).toMatchObject([
      { id: 1, name: 'Door' },
      { id: 2, name: 'Old form' },
    ]);
  });

  it('never replace another camera, and are only deleted when they were imported before', async () => {
    await save('Panel camera', '1');
    await putLegacy(1);
    await putLegacy(2);
    expect(await repository.migrate(HOME, ['ip-camera1', 'ip-camera2'], confirmed())).toEqual({
      ok: false,
      failed: ['ip-camera1'],
    });

    await putLegacy(2, 'Again');
    expect(await repository.migrate(HOME, ['ip-camera2'], confirmed())).toEqual({
      ok: true,
      failed: [],
    });
    await putLegacy(2, 'Again', 'http://changed');
    expect(await repository.migrate(HOME, ['ip-camera2'], confirmed())).toEqual({
      ok: false,
      failed: ['ip-camera2'],
    });
    expect(await names()).toEqual(['Panel camera', 'Camera 2']);
    expect(entries.has('ip-camera2')).toBe(true);
  });
});
