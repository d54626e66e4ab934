import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { createSessionController } from '../../core/session/createSessionController';
import { createStartup, type StartupSteps } from './createStartup';

const COMPANY = {
  brand_en: 'Orivan',
  logo_square: 'https://example.com/square.png',
  logo_complete: 'https://example.com/logo.png',
  welcome_poster: 'https://example.com/poster.png',
  primary_color: '#0048BA',
};
const ok = (data: unknown): ApiResponse => ({ ok: true, status: 200, data });
const refused = (status: number | null): ApiResponse => ({
  ok: false,
  status,
  problem: status ? 'CLIENT_ERROR' : 'TIMEOUT_ERROR',
  data: null,
});

function deferred<T>() {
  let resolve = (_value: T) => {};
  const promise = new Promise<T>((settle) => (resolve = settle));
  return { promise, resolve };
}

function sessionWith(token: string | null) {
  return createSessionController({
    readToken: async () => token,
    writeToken: async () => undefined,
    removeToken: async () => undefined,
    isRevoked: async () => false,
    markRevoked: async () => undefined,
    clearRevoked: async () => undefined,
    clearFamily: async () => undefined,
  });
}

let steps: StartupSteps;
beforeEach(() => {
  steps = {
    build: {
      version: '5.7.6',
      name: 'Home',
      deviceName: 'Test phone',
      extra: { app_name: 'ORIVAN', panel: false },
    },
    session: sessionWith('stored-token'),
    defaultThemeMode: 'system',
    ensureAppId: async () => 'app-id',
    purgeRemovedOfflineData: async () => undefined,
    loadLanguage: async () => undefined,
    loadThemeMode: async () => 'dark',
    applyCompanyDetail: vi.fn(),
    getCompanyDetail: async () => ok(COMPANY),
    getLatestApp: async () => ok({ version: 5.76 }),
    getLocation: async () => undefined,
    status: vi.fn(async () => ok({})),
  };
});

describe('start-up', () => {
  it('restores the stored session and confirms it with the service', async () => {
    const startup = createStartup(steps);
    startup.attach();
    await startup.startAsync();
    expect(startup.getSnapshot()).toEqual({
      status: 'authenticated',
      detail: null,
      isFirst: false,
      themeMode: 'dark',
    });
    expect(steps.status).toHaveBeenCalledWith(
      expect.objectContaining({ token: 'stored-token', app_version: '5.7.6' }),
      expect.anything(),
    );
  });

  const endings: [string, Partial<StartupSteps>, string][] = [
    ['no session', { session: sessionWith(null) }, 'unauthenticated'],
    ['no installation id', { ensureAppId: () => Promise.reject(new Error()) }, 'identity-error'],
    ['no network', { getCompanyDetail: async () => refused(null) }, 'network-error'],
    ['unknown brand', { getCompanyDetail: async () => refused(404) }, 'company-error'],
    [
      'blank logo',
      { getCompanyDetail: async () => ok({ ...COMPANY, logo_square: ' ' }) },
      'company-error',
    ],
    ['refused version', { getLatestApp: async () => refused(404) }, 'network-error'],
    ['unreadable version', { getLatestApp: async () => ok({ version: '5.7.6' }) }, 'company-error'],
    ['refused status', { status: async () => refused(500) }, 'network-error'],
    [
      'unreadable token',
      { session: { ...sessionWith(null), restore: () => Promise.reject(new Error()) } },
      'network-error',
    ],
  ];
  it.each(endings)('%s', async (_, changed, status) => {
    const startup = createStartup({ ...steps, ...changed });
    startup.attach();
    await startup.startAsync();
    expect(startup.getSnapshot().status).toBe(status);
  });

  it('offers a newer version and goes on to the session alone', async () => {
    const getCompanyDetail = vi.fn(steps.getCompanyDetail);
    const startup = createStartup({
      ...steps,
      getCompanyDetail,
      getLatestApp: async () => ok({ version: '5.8', description: 'Faster' }),
    });
    startup.attach();
    await startup.startAsync();
    expect(startup.getSnapshot()).toMatchObject({
      status: 'update-required',
      detail: { latest: '5.8', current: '5.7.6', description: 'Faster' },
    });
    await startup.continueAfterUpdate();
    expect(startup.getSnapshot().status).toBe('authenticated');
    expect(getCompanyDetail).toHaveBeenCalledTimes(1);
  });

  it('never asks for a version in the panel edition', async () => {
    const getLatestApp = vi.fn(steps.getLatestApp);
    const build = { ...steps.build, extra: { app_name: 'ORIVAN', panel: true } };
    const startup = createStartup({ ...steps, build, getLatestApp });
    startup.attach();
    await startup.startAsync();
    expect(startup.getSnapshot().status).toBe('authenticated');
    expect(getLatestApp).not.toHaveBeenCalled();
  });

  it('lets a newer run silence an older one', async () => {
    const slow = deferred<ApiResponse>();
    const getCompanyDetail = vi
      .fn<StartupSteps['getCompanyDetail']>()
      .mockReturnValueOnce(slow.promise)
      .mockResolvedValue(ok(COMPANY));
    const startup = createStartup({ ...steps, getCompanyDetail });
    startup.attach();
    const first = startup.startAsync();
    await startup.startAsync();
    slow.resolve(refused(404));
    await first;
    expect(startup.getSnapshot().status).toBe('authenticated');
  });

  it('shows the introduction in the same change as a sign-in, and forgets it at sign-out', async () => {
    const session = sessionWith(null);
    const startup = createStartup({ ...steps, session });
    startup.attach();
    await startup.startAsync();
    const seen: [string, boolean][] = [];
    startup.subscribe(({ status, isFirst }) => seen.push([status, isFirst]));
    await session.signIn('new-token', session.getSnapshot().generation);
    await session.signOut();
    expect(seen).toEqual([
      ['authenticated', true],
      ['unauthenticated', false],
    ]);
  });
});
