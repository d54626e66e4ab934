import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Send } from '../../core/api/http';
import type { ApiResponse } from '../../core/api/response';
import { installSessionBoundary } from '../../core/api/sessionBoundary';
import { createSessionController } from '../../core/session/createSessionController';
import { createFakeChance } from '../../core/shapes/fakeChance';
import { createStartup, type StartupPorts } from './createStartup';

const COMPANY = {
  brand_en: 'Orivan',
  logo_square: 'https://example.com/square.png',
  logo_complete: 'https://example.com/logo.png',
  welcome_poster: 'https://example.com/poster.png',
  primary_color: '#0048BA',
};
const ok = (data: unknown): ApiResponse => ({ ok: true, status: 200, data });
const brand = (fields: object) => async () => ok({ ...COMPANY, ...fields });
const refused = (status: number | null): ApiResponse => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data: null,
});

const stalled: ApiResponse = { ok: false, status: 200, problem: 'TIMEOUT_ERROR', data: null };

function deferred<T>() {
  let resolve = (_value: T) => {};
  const promise = new Promise<T>((settle) => (resolve = settle));
  return { promise, resolve };
}

const nothing = async () => undefined;
const nothingStored = {
  readToken: nothing,
  writeToken: nothing,
  removeToken: nothing,
  isRevoked: nothing,
  markRevoked: nothing,
  clearRevoked: nothing,
  clearFamily: nothing,
};

const sessionWith = (token: string | null) =>
  createSessionController({ ...nothingStored, readToken: async () => token });

let ports: StartupPorts;
beforeEach(() => {
  ports = {
    build: {
      version: '5.7.6',
      name: 'Home',
      deviceName: 'Test phone',
      extra: { app_name: 'ORIVAN', panel: false },
    },
    session: sessionWith('stored-token'),
    ensureAppId: async () => 'app-id',
    purgeRemovedOfflineData: async () => undefined,
    loadLanguage: async () => undefined,
    loadThemeMode: async () => undefined,
    loadPanelFrame: async () => undefined,
    applyCompanyDetail: vi.fn(),
    getCompanyDetail: async () => ok(COMPANY),
    getLatestApp: async () => ok({ version: 5.76 }),
    lastKnownLocation: async () => null,
    status: vi.fn(async () => ok({})),
    onServiceBack: () => () => undefined,
    readKeptHome: async () => null,
    showKeptHome: vi.fn(),
    hideHome: vi.fn(),
    dropKeptHome: vi.fn(),
  };
});

afterEach(() => void vi.useRealTimers());

describe('start-up', () => {
  it('restores the stored session and confirms it with the service', async () => {
    const startup = createStartup(ports);
    startup.attach();
    await startup.startAsync();
    expect(startup.getSnapshot()).toEqual({
      status: 'authenticated',
      detail: null,
      isFirst: false,
      showsKeptHome: false,
    });
    expect(ports.status).toHaveBeenCalledWith(
      expect.objectContaining({ token: 'stored-token', app_version: '5.7.6' }),
      expect.objectContaining({ timeout: 10_000 }),
    );
  });

  const endings: [string, Partial<StartupPorts>, string][] = [
    ['no session', { session: sessionWith(null) }, 'unauthenticated'],
    ['no installation id', { ensureAppId: () => Promise.reject(new Error()) }, 'identity-error'],
    ['no answer', { getCompanyDetail: async () => refused(null) }, 'network-error'],
    ['half an answer', { getCompanyDetail: async () => stalled }, 'network-error'],
    ['unknown brand', { getCompanyDetail: async () => refused(404) }, 'company-error'],
    ['blank logo', { getCompanyDetail: brand({ logo_square: ' ' }) }, 'company-error'],
    ['odd colour', { getCompanyDetail: brand({ primary_color: '#12345' }) }, 'company-error'],
    ['odd second colour', { getCompanyDetail: brand({ secondary_color: 'red' }) }, 'company-error'],
    ['no second colour', { getCompanyDetail: brand({ secondary_color: '' }) }, 'authenticated'],
    ['refused version', { getLatestApp: async () => refused(404) }, 'network-error'],
    ['unreadable version', { getLatestApp: async () => ok({ version: '5.7.6' }) }, 'company-error'],
    ['refused status', { status: async () => refused(500) }, 'network-error'],
    [
      'unreadable token',
      { session: { ...sessionWith(null), restore: () => Promise.reject(new Error()) } },
      'identity-error',
    ],
  ];
  it.each(endings)('%s', async (_, changed, status) => {
    const startup = createStartup({ ...ports, ...changed });
    startup.attach();
    await startup.startAsync();
    expect(startup.getSnapshot().status).toBe(status);
  });

  it('offers a newer version and goes on to the session alone', async () => {
    const getCompanyDetail = vi.fn(ports.getCompanyDetail);
    const startup = createStartup({
      ...ports,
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

  const panelBuild = () => ({ ...ports.build, extra: { app_name: 'ORIVAN', panel: true } });

  it('never asks for a version in the panel edition', async () => {
    const getLatestApp = vi.fn(ports.getLatestApp);
    const build = panelBuild();
    const startup = createStartup({ ...ports, build, getLatestApp });
    startup.attach();
    await startup.startAsync();
    expect(startup.getSnapshot().status).toBe('authenticated');
    expect(getLatestApp).not.toHaveBeenCalled();
  });

  it('starts no panel without its frame, and loads none on a phone', async () => {
    const loadPanelFrame = vi.fn(() => Promise.reject(new Error('no connection')));
    for (const [build, status] of [
      [ports.build, 'authenticated'],
      [panelBuild(), 'network-error'],
    ] as const) {
      const startup = createStartup({ ...ports, build, loadPanelFrame });
      const detach = startup.attach();
      await startup.startAsync();
      expect(startup.getSnapshot().status).toBe(status);
      detach();
    }
  });

  const answers: [keyof StartupPorts, late: unknown, prompt: unknown][] = [
    ['loadThemeMode', undefined, undefined],
    ['getCompanyDetail', ok({ ...COMPANY, brand_en: 'Late' }), ok(COMPANY)],
    ['getLatestApp', refused(500), ok({ version: 5.76 })],
    ['lastKnownLocation', null, null],
    ['status', refused(500), ok({})],
  ];
  it.each(answers)('lets a newer run silence one that waits for %s', async (step, late, prompt) => {
    const slow = deferred<unknown>();
    const waits = vi.fn().mockReturnValueOnce(slow.promise).mockResolvedValue(prompt);
    ports = { ...ports, [step]: waits };
    const startup = createStartup(ports);
    startup.attach();
    const first = startup.startAsync();
    await new Promise((resolve) => setTimeout(resolve));
    await startup.startAsync();
    const calls = vi.mocked(ports.status).mock.calls.length;
    slow.resolve(late);
    await first;
    expect(startup.getSnapshot()).toMatchObject({ status: 'authenticated' });
    expect(ports.applyCompanyDetail).not.toHaveBeenCalledWith({ ...COMPANY, brand_en: 'Late' });
    expect(ports.status).toHaveBeenCalledTimes(calls);
  });

  it.each<[keyof StartupPorts, number, string]>([
    ['ensureAppId', 5000, 'identity-error'],
    ['purgeRemovedOfflineData', 1500, 'authenticated'],
    ['loadLanguage', 1500, 'authenticated'],
    ['loadThemeMode', 1500, 'authenticated'],
    ['lastKnownLocation', 750, 'authenticated'],
  ])('waits for %s no longer than %d ms', async (step, ms, status) => {
    vi.useFakeTimers();
    const startup = createStartup({ ...ports, [step]: () => new Promise(() => {}) });
    startup.attach();
    void startup.startAsync();
    await vi.advanceTimersByTimeAsync(ms - 1);
    expect(startup.getSnapshot().status).toBe('loading');
    await vi.advanceTimersByTimeAsync(1);
    expect(startup.getSnapshot().status).toBe(status);
  });

  describe('after a failure that can pass', () => {
    /** Starts, fails, and tells what the screen shows from then on. */
    async function failFirst(step: keyof StartupPorts, fail: () => unknown, after: unknown) {
      vi.useFakeTimers();
      let serviceIsBack = () => {};
      const failing = vi.fn().mockImplementationOnce(fail);
      const startup = createStartup({
        ...ports,
        [step]: failing.mockImplementation(async () => after),
        onServiceBack: (listener) => {
          serviceIsBack = listener;
          return () => undefined;
        },
      });
      const detach = startup.attach();
      void startup.startAsync();
      await vi.advanceTimersByTimeAsync(0);
      const shown: string[] = [startup.getSnapshot().status];
      startup.subscribe(({ status }) => status !== shown.at(-1) && shown.push(status));
      return { startup, shown, failing, detach, serviceIsBack: () => serviceIsBack() };
    }

    it.each<[keyof StartupPorts, fail: () => unknown, after: unknown, shown: string]>([
      ['getCompanyDetail', async () => refused(null), ok(COMPANY), 'network-error'],
      ['getCompanyDetail', async () => refused(503), ok(COMPANY), 'company-error'],
      ['getLatestApp', async () => refused(500), ok({ version: 5.76 }), 'network-error'],
      ['status', async () => stalled, ok({}), 'network-error'],
      ['ensureAppId', () => Promise.reject(new Error('locked')), 'app-id', 'identity-error'],
    ])('of %s it starts again by itself', async (step, fail, after, error) => {
      const { shown } = await failFirst(step, fail, after);
      await vi.advanceTimersByTimeAsync(5000);
      expect(shown).toEqual([error, 'authenticated']);
    });

    it('it starts at once when the service is back, and never again', async () => {
      const { shown, failing, serviceIsBack } = await failFirst(
        'getCompanyDetail',
        async () => refused(null),
        ok(COMPANY),
      );
      serviceIsBack();
      await vi.advanceTimersByTimeAsync(0);
      expect(shown).toEqual(['network-error', 'authenticated']);
      serviceIsBack();
      await vi.advanceTimersByTimeAsync(600_000);
      expect(failing).toHaveBeenCalledTimes(2);
    });

    it('it asks ever more rarely, and not at all once the app is gone', async () => {
      const { failing, detach } = await failFirst(
        'getCompanyDetail',
        async () => refused(500),
        refused(500),
      );
      await vi.advanceTimersByTimeAsync(600_000);
      const calls = failing.mock.calls.length;
      expect(calls).toBeGreaterThan(9);
      expect(calls).toBeLessThan(16);
      detach();
      await vi.advanceTimersByTimeAsync(600_000);
      expect(failing).toHaveBeenCalledTimes(calls);
    });

    it('it is patient anew with a service that is back but not yet ready', async () => {
      const { failing, serviceIsBack } = await failFirst(
        'getCompanyDetail',
        async () => refused(null),
        refused(502),
      );
      await vi.advanceTimersByTimeAsync(600_000);
      failing.mockClear();
      serviceIsBack();
      await vi.advanceTimersByTimeAsync(5000);
      expect(failing).toHaveBeenCalledTimes(2);
    });

    it('it goes on as soon as a late installation id is there', async () => {
      const id = deferred<string>();
      const { startup, shown } = await failFirst('ensureAppId', () => id.promise, 'app-id');
      await vi.advanceTimersByTimeAsync(5001);
      expect(startup.getSnapshot().status).toBe('identity-error');
      id.resolve('app-id');
      await vi.advanceTimersByTimeAsync(0);
      expect(shown).toEqual(['loading', 'identity-error', 'authenticated']);
    });

    it('it does not announce again the version that was passed over', async () => {
      ports.getLatestApp = async () => ok({ version: '5.8' });
      const { startup, shown, failing } = await failFirst('status', async () => ok({}), ok({}));
      failing.mockImplementationOnce(async () => stalled);
      await startup.continueAfterUpdate();
      await vi.advanceTimersByTimeAsync(5000);
      expect(shown).toEqual(['update-required', 'loading', 'network-error', 'authenticated']);
    });
  });

  describe('with the home of the last run', () => {
    const kept = { family: { pk: 1, name: 'Home', zones: [] }, brand: COMPANY, savedAt: 1 };

    /** Starts with a service that has not answered yet. */
    async function startWaiting(changed: Partial<StartupPorts> = {}) {
      const answer = deferred<ApiResponse>();
      const startup = createStartup({
        ...ports,
        readKeptHome: async (token) => ((await token) ? kept : null),
        getCompanyDetail: () => answer.promise,
        ...changed,
      });
      startup.attach();
      const run = startup.startAsync();
      await new Promise((resolve) => setTimeout(resolve));
      const shown = () => [startup.getSnapshot().status, startup.getSnapshot().showsKeptHome];
      return { shown, answer: (reply: ApiResponse) => (answer.resolve(reply), run) };
    }

    it.each<[string, ApiResponse, status: string, stays: boolean, dropped: number]>([
      ['goes on to the session', ok(COMPANY), 'authenticated', false, 0],
      ['keeps it without a network', refused(null), 'network-error', true, 0],
      ['keeps it while the service is away', refused(502), 'network-error', true, 0],
      ['stops for an unknown brand, for good', refused(404), 'company-error', false, 1],
    ])('shows it at once, and %s', async (_, reply, status, stays, dropped) => {
      const { shown, answer } = await startWaiting();
      expect(shown()).toEqual(['loading', true]);
      await answer(reply);
      expect(shown()).toEqual([status, stays]);
      expect(ports.dropKeptHome).toHaveBeenCalledTimes(dropped);
    });

    it('keeps it behind the card that announces an update', async () => {
      const getLatestApp = async () => ok({ version: '5.8' });
      const { shown, answer } = await startWaiting({ getLatestApp });
      await answer(ok(COMPANY));
      expect(shown()).toEqual(['update-required', true]);
    });

    it.each<[string, () => Partial<StartupPorts>]>([
      ['a session', () => ({ session: sessionWith(null) })],
      ['an installation id', () => ({ ensureAppId: () => Promise.reject(new Error()) })],
      ['its brand', () => ({ readKeptHome: async () => ({ ...kept, brand: {} }) })],
      ['an answer of the storage', () => ({ readKeptHome: () => new Promise(() => {}) })],
    ])('shows none without %s', async (_, changed) => {
      const { shown } = await startWaiting(changed());
      expect(shown()[1]).toBe(false);
      expect(ports.showKeptHome).not.toHaveBeenCalled();
    });

    it('shows it late without the brand that it was kept with: the service has told a newer one', async () => {
      vi.useFakeTimers();
      const old = { ...kept, brand: { ...COMPANY, telephone_number: 'withdrawn' } };
      const startup = createStartup({
        ...ports,
        readKeptHome: () => new Promise((resolve) => setTimeout(resolve, 2000, old)),
        getLatestApp: () => new Promise(() => {}),
      });
      startup.attach();
      void startup.startAsync();
      await vi.advanceTimersByTimeAsync(2000);
      expect(startup.getSnapshot().showsKeptHome).toBe(true);
      expect(vi.mocked(ports.applyCompanyDetail).mock.calls).toEqual([[COMPANY]]);
    });

    it('takes it away as soon as the service refuses the session', async () => {
      const session = sessionWith('ended-token');
      const refuse = async (): Promise<ApiResponse> => {
        await session.expire(session.getSnapshot().generation);
        return { ...refused(401), cancelled: true };
      };
      const { shown, answer } = await startWaiting({ session, status: refuse });
      expect(shown()).toEqual(['unauthenticated', false]);
      // Somebody signs in before the rest of the start has failed.
      await session.signIn('new-token', session.getSnapshot().generation);
      await answer(refused(null));
      expect(shown()).toEqual(['authenticated', false]);
      expect(ports.hideHome).toHaveBeenCalled();
    });
  });

  it('leads nobody to a sign-in whose brand is not known yet', async () => {
    const answer = deferred<ApiResponse>();
    const session = sessionWith('ended-token');
    const startup = createStartup({
      ...ports,
      session,
      getCompanyDetail: () => answer.promise,
      status: async () => {
        await session.expire(session.getSnapshot().generation);
        return { ...refused(401), cancelled: true };
      },
    });
    startup.attach();
    const run = startup.startAsync();
    await vi.waitFor(() => expect(session.getSnapshot().notice).toBe('expired'));
    expect(startup.getSnapshot().status).toBe('loading');
    answer.resolve(ok(COMPANY));
    await run;
    expect(startup.getSnapshot().status).toBe('unauthenticated');
    expect(session.getSnapshot().notice).toBe('expired');
  });

  it('does not ask about a session that has ended meanwhile', async () => {
    const session = sessionWith('stored-token');
    const location = deferred<null>();
    const startup = createStartup({
      ...ports,
      session,
      lastKnownLocation: () => location.promise,
    });
    startup.attach();
    const run = startup.startAsync();
    await vi.waitFor(() => expect(session.getSnapshot().status).toBe('validating'));
    await session.signOut();
    location.resolve(null);
    await run;
    expect(startup.getSnapshot().status).toBe('unauthenticated');
    expect(ports.status).not.toHaveBeenCalled();
  });

  it('shows the introduction in the same change as a sign-in, and forgets it at sign-out', async () => {
    const session = sessionWith(null);
    const startup = createStartup({ ...ports, session });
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

describe('whatever order the answers come in', () => {
  /** `SEED=… npm test unit createStartup` repeats a run. */
  const { seed, roll, pick } = createFakeChance();
  const RUNS = 300;

  type Answer = 'company' | 'version' | 'status' | 'appId' | 'token' | 'home';
  const SESSIONS = {
    none: { token: null, ends: ['unauthenticated', null] },
    valid: { token: 'valid', ends: ['authenticated', null] },
    ended: { token: 'ended', ends: ['unauthenticated', 'expired'] },
  } as const;

  /** One start: how long each answer takes, and which one is lost or refused at first. */
  function plan() {
    const delay = () => (roll(3) ? roll(1400) : 0);
    const delays: Record<Answer, number> = {
      company: 5 * delay(),
      version: 5 * delay(),
      status: 5 * delay(),
      appId: delay(),
      token: delay(),
      home: delay(),
    };
    const kind = pick(['none', 'valid', 'ended'] as const) ?? 'none';
    const trouble = pick(['company', 'version', 'status', null, null] as const) ?? null;
    const failure = roll(2) ? refused(500) : refused(null);
    return { delays, kind, trouble, failure, panel: roll(2) === 0, keeps: roll(2) === 0 };
  }

  function start({ delays, kind, trouble, failure, panel, keeps }: ReturnType<typeof plan>) {
    const after = <T>(answer: Answer, value: T) =>
      new Promise<T>((resolve) => setTimeout(resolve, delays[answer], value));
    const { token } = SESSIONS[kind];
    const session = createSessionController({
      ...nothingStored,
      readToken: () => after('token', token),
    });
    const answers: Record<string, [Answer, ApiResponse]> = {
      'company/detail/ORIVAN': ['company', ok(COMPANY)],
      'application/latest/android': ['version', ok({ version: 5.76 })],
      'user/status': ['status', kind === 'ended' ? refused(401) : ok({})],
    };
    let failing = trouble;
    const send: Send = (_method, path, _body, { signal } = {}) => {
      const [answer, reply] = answers[path] ?? ['status', refused(404)];
      const isFailing = answer === failing;
      if (isFailing) failing = null;
      return new Promise((resolve) => {
        signal?.addEventListener('abort', () => resolve(refused(null)));
        void after(answer, isFailing ? failure : reply).then(resolve);
      });
    };
    const call = installSessionBoundary(send, session);
    const startup = createStartup({
      ...ports,
      session,
      build: { ...ports.build, extra: { app_name: 'ORIVAN', panel } },
      ensureAppId: () => after('appId', 'app-id'),
      getCompanyDetail: (key, options) => call('get', `company/detail/${key}`, undefined, options),
      getLatestApp: (name, options) =>
        call('get', `application/latest/${name}`, undefined, options),
      status: (body, options) => call('post', 'user/status', body, options),
      readKeptHome: async (held) => {
        await after('home', null);
        return keeps && (await held)
          ? { family: { pk: 1, name: 'Home', zones: [] }, brand: COMPANY, savedAt: 1 }
          : null;
      },
    });
    startup.attach();
    void startup.startAsync();
    return () => [startup.getSnapshot().status, session.getSnapshot().notice];
  }

  it('the start ends when the slowest is there, on a screen that fits the session', async () => {
    vi.useFakeTimers();
    for (let run = 0; run < RUNS; run += 1) {
      const planned = plan();
      const { delays, kind, trouble } = planned;
      const story = `SEED=${seed}, run ${run}: ${JSON.stringify(planned)}`;
      const shown = start(planned);
      const { token, status, ...others } = delays;
      const slowest = Math.max(token + status, ...Object.values(others));
      await vi.advanceTimersByTimeAsync(slowest + 1);
      if (!trouble) expect(shown(), story).toEqual(SESSIONS[kind].ends);
      expect(shown()[0], story).not.toBe('loading');
      // What was lost at first is asked for again.
      await vi.advanceTimersByTimeAsync(20_000);
      expect(shown(), story).toEqual(SESSIONS[kind].ends);
    }
  });
});
