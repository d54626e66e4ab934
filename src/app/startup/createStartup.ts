import type { StatusBody } from '../../core/api/endpoints/userApi';
import type { ApiRequestOptions, ApiResponse } from '../../core/api/response';
import { isBackendVersionNewer } from '../../core/config/appVersion';
import type { BuildConfig } from '../../core/config/buildConfig';
import type { CompanyDetail } from '../../core/config/runtimeConfig';
import type { SessionController } from '../../core/session/createSessionController';
import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore, type Unsubscribe } from '../../core/shapes/store';
import { withTimeout } from '../../core/shapes/withTimeout';
import type { ThemeMode } from '../../theme/themeModeStore';
import { getStartupFailureState, isValidCompanyDetail, isValidVersionResponse } from './replies';
import { createRetry } from '../../core/shapes/retry';
import {
  PASSING_STATES,
  STARTUP_STATES,
  STARTUP_TIMEOUTS,
  type StartupState,
  type StartupStatus,
  type UpdateDetail,
} from './states';

export interface StartupSnapshot extends StartupState {
  /** True from a sign-in until the introduction ends. */
  isFirst: boolean;
  themeMode: ThemeMode;
}

export interface StartupSteps {
  build: BuildConfig;
  session: Pick<
    SessionController,
    'restore' | 'isCurrent' | 'confirmRestore' | 'getSnapshot' | 'subscribe'
  >;
  defaultThemeMode: ThemeMode;
  ensureAppId(): Promise<unknown>;
  purgeRemovedOfflineData(): Promise<void>;
  loadLanguage(): Promise<void>;
  loadThemeMode(): Promise<ThemeMode>;
  /** What only a wall panel needs. Fails when its code cannot be loaded. */
  loadPanelFrame(): Promise<void>;
  applyCompanyDetail(detail: CompanyDetail): void;
  getCompanyDetail(brandKey: string, options: ApiRequestOptions): Promise<ApiResponse>;
  getLatestApp(platform: string, options: ApiRequestOptions): Promise<ApiResponse>;
  lastKnownLocation(): Promise<unknown>;
  status(body: StatusBody, options: ApiRequestOptions): Promise<ApiResponse>;
  /** Calls the listener whenever the service can be reached again. */
  onServiceBack(listener: () => void): Unsubscribe;
}

export interface Startup extends ReadableStore<StartupSnapshot> {
  /**
   * One full run. A later run makes an earlier one stop silently at its next step. After a failure
   * that can pass, the run is repeated by itself.
   */
  startAsync: () => Promise<void>;
  /** Goes on past the update card, straight to the session. */
  continueAfterUpdate: () => Promise<void>;
  setIsFirst: (isFirst: boolean) => void;
  /** Follows the session until the returned function is called, which also ends a run under way. */
  attach: () => () => void;
}

interface Run {
  isCurrent(): boolean;
  options: ApiRequestOptions;
}

/** How a step ends the run; `null` lets the next step follow. */
type Ending = StartupState | 'silent' | null;
type Step = (run: Run) => Promise<Ending>;
type MakeSteps = (run: Run) => Step[];

export function createStartup(steps: StartupSteps): Startup {
  const { build, session } = steps;
  const store = createStore<StartupSnapshot>({
    status: STARTUP_STATES.LOADING,
    detail: null,
    isFirst: false,
    themeMode: steps.defaultThemeMode,
  });
  const runs = createGeneration();
  let requests = new AbortController();

  const change = (patch: Partial<StartupSnapshot>) =>
    store.publish({ ...store.getSnapshot(), ...patch });

  const retry = createRetry(repeat);
  let latest: MakeSteps = () => [];

  async function run(makeSteps: MakeSteps): Promise<void> {
    latest = makeSteps;
    retry.reset();
    change(end(STARTUP_STATES.LOADING));
    await attempt();
  }

  /** What stands on the screen stays there until there is other news. */
  function repeat(): void {
    if (PASSING_STATES.has(store.getSnapshot().status)) void attempt();
  }

  async function attempt(): Promise<void> {
    const number = runs.next();
    retry.stop();
    requests.abort();
    requests = new AbortController();
    const current: Run = {
      isCurrent: () => runs.isCurrent(number),
      options: { signal: requests.signal },
    };
    const ending = await endingOf(current).catch(() => end(STARTUP_STATES.NETWORK_ERROR));
    if (!current.isCurrent() || ending === 'silent' || !ending) return;
    change(ending);
    if (PASSING_STATES.has(ending.status)) retry.later();
  }

  async function endingOf(current: Run): Promise<Ending> {
    for (const step of latest(current)) {
      const ending = await step(current);
      if (ending || !current.isCurrent()) return ending;
    }
    return null;
  }

  const prepareDevice: Step = async (current) => {
    const appId = steps.ensureAppId();
    const [identity, , , themeMode, panelFrame] = await Promise.allSettled([
      withTimeout(appId, STARTUP_TIMEOUTS.REQUIRED_STORAGE_MS, 'APP_ID_TIMEOUT'),
      withTimeout(steps.purgeRemovedOfflineData(), STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS),
      withTimeout(steps.loadLanguage(), STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS),
      withTimeout(steps.loadThemeMode(), STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS),
      build.extra.panel ? steps.loadPanelFrame() : undefined,
    ]);
    if (!current.isCurrent()) return 'silent';
    if (identity.status === 'rejected') {
      // It may only be late.
      appId.then(() => current.isCurrent() && repeat()).catch(() => undefined);
      return end(STARTUP_STATES.IDENTITY_ERROR);
    }
    if (themeMode.status === 'fulfilled' && themeMode.value) {
      change({ themeMode: themeMode.value });
    }
    return panelFrame.status === 'rejected' ? end(STARTUP_STATES.NETWORK_ERROR) : null;
  };

  const loadCompany =
    (request: Promise<ApiResponse>): Step =>
    async (current) => {
      const response = await request;
      if (response.cancelled || !current.isCurrent()) return 'silent';
      if (!response.ok) return end(getStartupFailureState('company', response));
      if (!isValidCompanyDetail(response.data)) return end(STARTUP_STATES.COMPANY_ERROR);
      steps.applyCompanyDetail(response.data);
      return null;
    };

  const checkVersion =
    (request: Promise<ApiResponse>): Step =>
    async () => {
      const response = await request;
      if (response.cancelled) return 'silent';
      if (!response.ok) return end(getStartupFailureState('version', response));
      if (!isValidVersionResponse(response.data)) return end(STARTUP_STATES.COMPANY_ERROR);
      const { version: latest, description } = response.data;
      return isBackendVersionNewer(latest, build.version)
        ? end(STARTUP_STATES.UPDATE_REQUIRED, { latest, current: build.version, description })
        : null;
    };

  /** A nicety: the session is checked without it too. */
  const lastKnownLocation = () =>
    withTimeout(steps.lastKnownLocation(), STARTUP_TIMEOUTS.LOCATION_MS).then(
      (location) => location ?? undefined,
      () => undefined,
    );

  const restoreSession: Step = async (current) => {
    const restored = await withTimeout(
      session.restore(),
      STARTUP_TIMEOUTS.REQUIRED_STORAGE_MS,
    ).catch(() => null);
    // The device does not give out what it holds: no connection would mend that.
    if (!restored) return end(STARTUP_STATES.IDENTITY_ERROR);
    if (!restored.ok) return 'silent';
    if (!restored.token) return end(STARTUP_STATES.UNAUTHENTICATED);
    const location = await lastKnownLocation();
    if (!current.isCurrent() || !session.isCurrent(restored.generation)) return 'silent';
    const response = await steps.status(
      {
        token: restored.token,
        device_name: build.deviceName,
        app_version: build.version,
        location,
      },
      { ...current.options, timeout: STARTUP_TIMEOUTS.STATUS_MS },
    );
    // A refused token has ended the session by itself by now, and the reply came back cancelled.
    if (response.cancelled || !current.isCurrent()) return 'silent';
    if (!response.ok) return end(STARTUP_STATES.NETWORK_ERROR);
    session.confirmRestore(restored.generation);
    return 'silent';
  };

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    setIsFirst: (isFirst) => change({ isFirst }),
    continueAfterUpdate: () => run(() => [restoreSession]),
    startAsync: () =>
      run(({ options }) => {
        // The two requests need nothing of the device's own preparation, so they run beside it.
        const company = loadCompany(steps.getCompanyDetail(build.extra.app_name, options));
        return build.extra.panel
          ? [prepareDevice, company, restoreSession]
          : [
              prepareDevice,
              company,
              checkVersion(steps.getLatestApp('android', options)),
              restoreSession,
            ];
      }),
    attach() {
      let before = session.getSnapshot().status;
      const stop = session.subscribe(({ status }) => {
        const signedIn = before === 'authenticating';
        before = status;
        if (status === 'authenticated') {
          // One change for both: the signed-in screens must not flash up before the introduction.
          const { isFirst } = store.getSnapshot();
          change({ ...end(STARTUP_STATES.AUTHENTICATED), isFirst: isFirst || signedIn });
        } else if (status === 'unauthenticated') {
          change({ ...end(STARTUP_STATES.UNAUTHENTICATED), isFirst: false });
        }
      });
      const stopWaiting = steps.onServiceBack(() => {
        // It may need a moment more until it answers everything.
        retry.reset();
        repeat();
      });
      return () => {
        stop();
        stopWaiting();
        retry.stop();
        runs.next();
        requests.abort();
      };
    },
  };
}

function end(status: StartupStatus, detail: UpdateDetail | null = null): StartupState {
  return { status, detail };
}
