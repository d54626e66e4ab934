import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { bindCameraPlayback } from './bindCameraPlayback';
import { cameraSource } from './cameraSource';
import { createCameraPlaybackController } from './createCameraPlaybackController';
import { openCamera } from './openCamera';

vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/network');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');
vi.mock('../../platform/video', () => ({
  playsAddress: (address: string) => !address.startsWith('rtsp'),
}));

let controller = createCameraPlaybackController();
const shown = () => controller.getSnapshot().status;

beforeEach(() => {
  vi.useFakeTimers();
  controller = createCameraPlaybackController();
});
afterEach(() => void vi.useRealTimers());

const start = (force?: boolean) => controller.start(force) ?? -1;
const PLAYING = { isLoaded: true };
const BUFFERING = { isLoaded: true, isBuffering: true };

describe('a stream', () => {
  it('has 15 s until it plays, whatever it loads meanwhile, and any time afterwards', () => {
    const first = start();
    controller.status(first, BUFFERING);
    vi.advanceTimersByTime(14_999);
    expect(shown()).toBe('buffering');
    vi.advanceTimersByTime(1);
    expect(shown()).toBe('error');

    const second = start(true);
    vi.advanceTimersByTime(14_999);
    controller.status(second, PLAYING);
    controller.status(second, BUFFERING);
    vi.advanceTimersByTime(60_000);
    expect(shown()).toBe('buffering');
  });

  it('that failed stays so until somebody tries again', () => {
    const failed = start();
    controller.fail(failed, 'storage-error');
    controller.status(failed, PLAYING);
    controller.suspend();
    expect(controller.start()).toBeNull();
    expect(shown()).toBe('storage-error');
    start(true);
    expect(controller.getSnapshot()).toMatchObject({ status: 'loading', failed: false });
  });

  it('ignores news of an earlier one', () => {
    const old = start();
    controller.suspend();
    controller.status(old, PLAYING);
    controller.fail(old);
    expect(shown()).toBe('paused');
    start();
    controller.fail(old);
    expect(shown()).toBe('loading');
  });
});

describe('the player', () => {
  type Video = Parameters<typeof bindCameraPlayback>[0];
  type Listener = Parameters<Video['addListener']>[1];
  const uri = 'http://door/live';

  function createFakeVideo() {
    const listeners = new Set<Listener>();
    const video: Video = {
      status: 'idle',
      muted: false,
      volume: 1,
      loop: false,
      audioMixingMode: 'auto',
      staysActiveInBackground: true,
      keepScreenOnWhilePlaying: true,
      replaceAsync: vi.fn(async () => undefined),
      play: vi.fn(),
      pause: vi.fn(),
      addListener(_, listener) {
        listeners.add(listener);
        return { remove: () => void listeners.delete(listener) };
      },
    };
    const say = (status: Video['status']) => listeners.forEach((listener) => listener({ status }));
    return { video, say };
  }

  it('plays silently, tells how it goes, and is silent itself once detached', async () => {
    const { video, say } = createFakeVideo();
    const detach = bindCameraPlayback(video, { uri, controller, generation: start() });
    await vi.advanceTimersByTimeAsync(0);
    expect(video).toMatchObject({ muted: true, volume: 0, staysActiveInBackground: false });
    expect(video.replaceAsync).toHaveBeenCalledWith({ uri, useCaching: false });
    expect(video.play).toHaveBeenCalledOnce();
    say('readyToPlay');
    expect(shown()).toBe('playing');
    say('loading');
    expect(shown()).toBe('buffering');
    detach();
    say('error');
    expect(shown()).toBe('buffering');
    expect(video.pause).toHaveBeenCalledOnce();
    expect(video.replaceAsync).toHaveBeenLastCalledWith(null);
  });

  it('never opens what was left at once, and fails with a source that cannot be opened', async () => {
    const left = createFakeVideo().video;
    bindCameraPlayback(left, { uri, controller, generation: start() })();
    const broken = createFakeVideo().video;
    vi.mocked(broken.replaceAsync).mockRejectedValue(new Error('no such host'));
    bindCameraPlayback(broken, { uri, controller, generation: start() });
    await vi.advanceTimersByTimeAsync(0);
    expect(left.replaceAsync).toHaveBeenCalledExactlyOnceWith(null);
    expect(shown()).toBe('error');
  });

  it.each([
    ['http://admin:p%40ss@door/live', 'http://door/live', 'admin:p@ss'],
    ['HTTPS://مدیر@door:8080', 'HTTPS://door:8080', 'مدیر:'],
    ['http://door/a@b', 'http://door/a@b', null],
    ['rtsp://admin:pass@door', 'rtsp://admin:pass@door', null],
  ])('gets the password of %s as http wants it', (address, opened, login) => {
    const { uri: source, headers } = cameraSource(address);
    const sent = headers?.Authorization.replace('Basic ', '');
    expect(source).toBe(opened);
    expect(sent ? Buffer.from(sent, 'base64').toString() : null).toBe(login);
  });
});

describe('opening a camera', () => {
  const onAddress = vi.fn();
  const open = (readAddress: () => Promise<string>) =>
    openCamera({ controller, force: false, readAddress, onAddress });
  beforeEach(() => {
    onAddress.mockReset();
    panelRuntime.publish({ enabled: true });
  });

  it('hands over its address, and takes it back when it is closed', async () => {
    const close = open(async () => 'http://door');
    await vi.advanceTimersByTimeAsync(0);
    expect(onAddress).toHaveBeenLastCalledWith('http://door');
    close();
    expect(onAddress).toHaveBeenLastCalledWith(null);
    expect(shown()).toBe('paused');
  });

  it.each([
    ['cannot be read', 'storage-error', () => Promise.reject(new Error('CAMERA_STORAGE'))],
    ['cannot be played here', 'unsupported', async () => 'rtsp://door'],
  ])('says that its address %s', async (_, status, readAddress) => {
    open(readAddress);
    await vi.advanceTimersByTimeAsync(0);
    expect([shown(), onAddress.mock.calls]).toEqual([status, []]);
  });

  it('shows nothing that was asked for under another policy', async () => {
    open(async () => 'http://door');
    panelRuntime.publish({ policyGeneration: panelRuntime.capture().policyGeneration + 1 });
    await vi.advanceTimersByTimeAsync(0);
    expect(onAddress).not.toHaveBeenCalled();
  });
});
