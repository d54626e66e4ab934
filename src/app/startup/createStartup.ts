import type { StatusBody } from '../../core/api/endpoints/userApi';
import type { ApiRequestOptions, ApiResponse } from '../../core/api/response';
import { isBackendVersionNewer } from '../../core/config/appVersion';
import type { BuildConfig } from '../../core/config/buildConfig';
import type { CompanyDetail } from '../../core/config/runtimeConfig';
import type { KeptHome } from '../../core/family/keptHome';
import type { RestoreResult, SessionController } from '../../core/session/createSessionController';
import { createStore, type ReadableStore, type Unsubscribe } from '../../core/shapes/store';
import { withTimeout } from '../../core/shapes/withTimeout';
import { createRuns, type Ending, type MakeSteps, type Run, type Step } from './createRuns';
import {
  getStartupFailureState,
  isOverloaded,
  isValidCompanyDetail,
  isValidVersionResponse,
} from './replies';
import {
  STARTUP_STATES,
  STARTUP_TIMEOUTS,
  type StartupState,
  type StartupStatus,
  type UpdateDetail,
} from './states';

export interface StartupSnapshot extends StartupState {
  /** True from a sign-in until the introduction ends. */
  isFirst: boolean;
  /** The home of the last run stands on the screen while the start goes on, or waits for a network. */
  showsKeptHome: boolean;
}

export interface StartupPorts {
  build: BuildConfig;
  session: Pick<
    SessionController,
    'restore' | 'isCurrent' | 'confirmRestore' | 'getSnapshot' | 'subscribe'
  >;
  ensureAppId(): Promise<unknown>;
  purgeRemovedOfflineData(): Promise<void>;
  loadLanguage(): Promise<void>;
  loadThemeMode(): Promise<void>;
  /** What only a wall panel needs. Fails when its code cannot be loaded. */
  loadPanelFrame(): Promise<void>;
  applyCompanyDetail(detail: CompanyDetail): void;
  getCompanyDetail(brandKey: string, options: ApiRequestOptions): Promise<ApiResponse>;
  getLatestApp(platform: string, options: ApiRequestOptions): Promise<ApiResponse>;
  lastKnownLocation(): Promise<unknown>;
  status(body: StatusBody, options: ApiRequestOptions): Promise<ApiResponse>;
  /** What the last run knew of the home, if it ran for the token that is being restored. */
  readKeptHome(token: Promise<string | null>): Promise<KeptHome | null>;
  showKeptHome(kept: KeptHome): void;
  hideHome(): void;
  /** The next start must not show it either. */
  dropKeptHome(): void;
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

/** Null when the device did not give out what it holds. */
type Restoring = Promise<RestoreResult | null>;

/**
 * During these states the home of the last run stays on the screen, or behind the card that announces an
 * update: somebody may have begun to type there.
 */
const KEEPING_STATES: ReadonlySet<StartupStatus> = new Set([
  STARTUP_STATES.LOADING,
  STARTUP_STATES.NETWORK_ERROR,
  STARTUP_STATES.UPDATE_REQUIRED,
]);

export function createStartup(ports: StartupPorts): Startup {
  const { build, session } = ports;
  const store = createStore<StartupSnapshot>({
    status: STARTUP_STATES.LOADING,
    detail: null,
    isFirst: false,
    showsKeptHome: false,
  });
  const runs = createRuns({
    status: () => store.getSnapshot().status,
    onEnd(ending) {
      if (ending.status === STARTUP_STATES.COMPANY_ERROR) ports.dropKeptHome();
      change(ending);
    },
  });

  /** A session that ends before its turn opens no sign-in yet: the brand may still be unknown. */
  let isSessionsTurn = false;

  /** The service has told of the brand, and what the last run kept of it is out of date. */
  let isBrandConfirmed = false;

  function change(patch: Partial<StartupSnapshot>): void {
    const next = { ...store.getSnapshot(), ...patch };
    const showsKeptHome = next.showsKeptHome && KEEPING_STATES.has(next.status);
    store.publish({ ...next, showsKeptHome });
  }

  function run(makeSteps: MakeSteps): Promise<void> {
    change(end(STARTUP_STATES.LOADING));
    return runs.begin(makeSteps);
  }

  const prepareDevice: Step = async (current) => {
    const appId = ports.ensureAppId();
    const niceties = [ports.purgeRemovedOfflineData(), ports.loadLanguage(), ports.loadThemeMode()];
    const [identity, panelFrame] = await Promise.allSettled([
      withTimeout(appId, STARTUP_TIMEOUTS.REQUIRED_STORAGE_MS, 'APP_ID_TIMEOUT'),
      build.extra.panel ? ports.loadPanelFrame() : undefined,
      ...niceties.map((work) => withTimeout(work, STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS)),
    ]);
    if (!current.isCurrent()) return null;
    if (identity.status === 'rejected') {
      // The id may only be late: once it is there, the start goes on.
      appId.then(() => current.isCurrent() && runs.repeat()).catch(() => undefined);
      return end(STARTUP_STATES.IDENTITY_ERROR);
    }
    return panelFrame.status === 'rejected' ? end(STARTUP_STATES.NETWORK_ERROR) : null;
  };

  const loadCompany =
    (request: Promise<ApiResponse>): Step =>
    async (current) => {
      const response = await request;
      if (!current.isCurrent()) return null;
      if (!response.ok) {
        const { showsKeptHome } = store.getSnapshot();
        // An overloaded service says nothing of the brand: the home of the last run stays, shown and stored.
        if (showsKeptHome && isOverloaded(response)) return end(STARTUP_STATES.NETWORK_ERROR);
        return end(getStartupFailureState('company', response));
      }
      if (!isValidCompanyDetail(response.data)) return end(STARTUP_STATES.COMPANY_ERROR);
      ports.applyCompanyDetail(response.data);
      isBrandConfirmed = true;
      return null;
    };

  const checkVersion =
    (request: Promise<ApiResponse>): Step =>
    async () => {
      const response = await request;
      if (!response.ok) return end(getStartupFailureState('version', response));
      if (!isValidVersionResponse(response.data)) return end(STARTUP_STATES.COMPANY_ERROR);
      const { version: latest, description } = response.data;
      return isBackendVersionNewer(latest, build.version)
        ? end(STARTUP_STATES.UPDATE_REQUIRED, { latest, current: build.version, description })
        : null;
    };

  /** A nicety: the session is checked without it too. */
  const lastKnownLocation = () =>
    withTimeout(ports.lastKnownLocation(), STARTUP_TIMEOUTS.LOCATION_MS).then(
      (location) => location ?? undefined,
      () => undefined,
    );

  /** Reads the stored token, unless an earlier attempt has restored it already. */
  function restoreToken(): Restoring {
    const { status, token, generation, notice } = session.getSnapshot();
    const isKnown = status === 'validating' || (status === 'unauthenticated' && notice !== null);
    if (isKnown) return Promise.resolve({ ok: true, token, generation });
    const { REQUIRED_STORAGE_MS } = STARTUP_TIMEOUTS;
    return withTimeout(session.restore(), REQUIRED_STORAGE_MS).catch(() => null);
  }

  /** Null when there is no session to ask about. */
  async function askForStatus(restoring: Restoring, current: Run): Promise<ApiResponse | null> {
    const restored = await restoring;
    if (!restored?.ok || !restored.token) return null;
    const location = await lastKnownLocation();
    if (!current.isCurrent() || !session.isCurrent(restored.generation)) return null;
    return ports.status(
      {
        token: restored.token,
        device_name: build.deviceName,
        app_version: build.version,
        location,
      },
      { ...current.options, timeout: STARTUP_TIMEOUTS.STATUS_MS },
    );
  }

  function confirmSession(restoring: Restoring, current: Run): Step {
    const asking = askForStatus(restoring, current);
    // The run may end before it comes to the answer.
    asking.catch(() => undefined);
    return async () => {
      isSessionsTurn = true;
      const restored = await restoring;
      // The device does not give out what it holds: no connection would mend that.
      if (!restored) return end(STARTUP_STATES.IDENTITY_ERROR);
      // A refused token has ended the session by itself, perhaps before its turn.
      if (session.getSnapshot().status === 'unauthenticated') {
        return end(STARTUP_STATES.UNAUTHENTICATED);
      }
      const response = await asking;
      // Another session began or ended meanwhile, and has said so by itself.
      if (!restored.ok || !response || response.cancelled || !current.isCurrent()) return null;
      if (!response.ok) return end(STARTUP_STATES.NETWORK_ERROR);
      session.confirmRestore(restored.generation);
      return null;
    };
  }

  /** The service may take its time: until it has answered, the home is there as it was. */
  async function showKeptHome(
    preparing: Promise<Ending>,
    restoring: Restoring,
    current: Run,
  ): Promise<null> {
    const token = restoring.then((restored) => (restored?.ok ? restored.token : null));
    const [kept, trouble] = await Promise.all([ports.readKeptHome(token), preparing]);
    const { status, showsKeptHome } = store.getSnapshot();
    const isWaiting = current.isCurrent() && KEEPING_STATES.has(status) && !showsKeptHome;
    const isHeld = session.getSnapshot().status === 'validating';
    if (trouble || !isWaiting || !isHeld || !isValidCompanyDetail(kept?.brand)) return null;
    if (!isBrandConfirmed) ports.applyCompanyDetail(kept.brand);
    ports.showKeptHome(kept);
    change({ showsKeptHome: true });
    return null;
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    setIsFirst: (isFirst) => change({ isFirst }),
    continueAfterUpdate: () => run((current) => [confirmSession(restoreToken(), current)]),
    startAsync: () =>
      run((current) => {
        isSessionsTurn = false;
        // Steps that need nothing of each other begin at once, and their results count in order.
        const restoring = restoreToken();
        const company = loadCompany(ports.getCompanyDetail(build.extra.app_name, current.options));
        const preparing = prepareDevice(current);
        if (build.extra.panel)
          return [() => preparing, company, confirmSession(restoring, current)];
        const showing = showKeptHome(preparing, restoring, current);
        return [
          () => preparing,
          // A lost network is told beside the home, not in its place.
          () => withTimeout(showing, STARTUP_TIMEOUTS.OPTIONAL_STORAGE_MS).catch(() => null),
          company,
          checkVersion(ports.getLatestApp('android', current.options)),
          confirmSession(restoring, current),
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
          const { showsKeptHome } = store.getSnapshot();
          ports.hideHome();
          // The home was shown with its brand: the sign-in needs no more of this run, which could disturb it.
          if (showsKeptHome) runs.overtake();
          else if (!isSessionsTurn) return;
          change({ ...end(STARTUP_STATES.UNAUTHENTICATED), isFirst: false });
        }
      });
      // The service may need a moment more until it answers everything.
      const stopWaiting = ports.onServiceBack(() => runs.repeatAnew());
      return () => {
        stop();
        stopWaiting();
        runs.stop();
      };
    },
  };
}

function end(status: StartupStatus, detail: UpdateDetail | null = null): StartupState {
  return { status, detail };
}
