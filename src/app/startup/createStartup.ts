import type { StatusBody } from '../../core/api/endpoints/userApi';
import type { ApiRequestOptions, ApiResponse } from '../../core/api/response';
import { isBackendVersionNewer } from '../../core/config/appVersion';
import type { BuildConfig } from '../../core/config/buildConfig';
import type { CompanyDetail } from '../../core/config/runtimeConfig';
import type { SessionController } from '../../core/session/createSessionController';
import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import type { ThemeMode } from '../../theme/themeModeStore';
import { getStartupFailureState, isValidCompanyDetail, isValidVersionResponse } from './replies';
import {
  STARTUP_STATES,
  STARTUP_TIMEOUTS,
  type StartupState,
  type StartupStatus,
  type UpdateDetail,
} from './states';
import { withTimeout } from './withTimeout';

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
  applyCompanyDetail(detail: CompanyDetail): void;
  getCompanyDetail(brandKey: string, options: ApiRequestOptions): Promise<ApiResponse>;
  getLatestApp(platform: string, options: ApiRequestOptions): Promise<ApiResponse>;
  lastKnownLocation(): Promise<unknown>;
  status(body: StatusBody, options: ApiRequestOptions): Promise<ApiResponse>;
}

export interface Startup extends ReadableStore<StartupSnapshot> {
  /** One full run. A later run makes an earlier one stop silently at its next step. */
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

  async function run(makeSteps: (run: Run) => Step[]): Promise<void> {
    const number = runs.next();
    requests.abort();
    requests = new AbortController();
    const current: Run = {
      isCurrent: () => runs.isCurrent(number),
      options: { signal: requests.signal },
    };
    change(end(STARTUP_STATES.LOADING));
    try {
      for (const step of makeSteps(current)) {
        const ending = await step(current);
        if (!current.isCurrent() || ending === 'silent') return;
        if (ending) return change(ending);
      }
    } catch {
      if (current.isCurrent()) change(end(STARTUP_STATES.NETWORK_ERROR));
    }
  }

  const prepareDevice: Step = async (current) => {
    const [identity, , , themeMode] = await Promise.allSettled([
      withTimeout(steps.ensureAppId(), STARTUP_TIMEOUTS.REQUIRED_STORAGE_MS, 'APP_ID_TIMEOUT'),
      withTimeout(steps.purgeRemovedOfflineData(), STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS),
      withTimeout(steps.loadLanguage(), STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS),
      withTimeout(steps.loadThemeMode(), STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS),
    ]);
    if (!current.isCurrent()) return 'silent';
    if (identity.status === 'rejected') return end(STARTUP_STATES.IDENTITY_ERROR);
    if (themeMode.status === 'fulfilled' && themeMode.value) {
      change({ themeMode: themeMode.value });
    }
    return null;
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
    const restored = await session.restore();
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
      current.options,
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
      return () => {
        stop();
        runs.next();
        requests.abort();
      };
    },
  };
}

function end(status: StartupStatus, detail: UpdateDetail | null = null): StartupState {
  return { status, detail };
}
