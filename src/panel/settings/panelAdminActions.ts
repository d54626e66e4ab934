import type { PanelIdleController, PanelPolicyOperations } from '../../core/panel/panelContexts';
import type { createPanelRuntime } from '../../core/panel/panelRuntime';
import { type PanelRefusal, policyDenied } from '../../core/panel/policy';
import type { PanelRuntimeSnapshot } from '../../core/panel/types';
import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { panelText, type PanelTextKey } from '../../i18n/panelText';
import type { showAlert } from '../../ui/dialogs/alerts';

export interface PanelActionError {
  ok: false;
  type: 'PanelActionError';
  /** The error as it is shown. */
  message: string;
}

export type PanelActionResult<T> = { ok: true; value: T } | PanelActionError | PanelRefusal;

export interface PanelQuestion {
  /** Also stands on the button that accepts. */
  title: string;
  message?: string;
  onAccept: () => unknown;
  /** What is shown when the accepted work fails. */
  failure?: PanelTextKey;
  destructive?: boolean;
}

export interface PanelAdminState {
  error: string | null;
  /** Something runs, or a question waits for its answer. */
  pending: boolean;
}

interface Needs {
  runtime: ReturnType<typeof createPanelRuntime>;
  protectedSubmit: PanelPolicyOperations['protectedSubmit'];
  acquireBlock: PanelIdleController['acquireBlock'];
  ask: typeof showAlert;
}

export interface PanelAdminActions extends ReadableStore<PanelAdminState> {
  /** From here on actions may run. Returns what ends them all. */
  start: () => () => void;
  run: <T>(action: () => T | Promise<T>, failure?: PanelTextKey) => Promise<PanelActionResult<T>>;
  /** Whether the question shows. */
  confirm: (question: PanelQuestion) => boolean;
  clearError: () => void;
}

/** Changes with whatever takes work under way from the administrator, a lock or a sleep for example. */
const stampOf = (state: PanelRuntimeSnapshot) =>
  [
    state.sessionGeneration,
    state.policyGeneration,
    state.adminGeneration,
    state.adminUnlocked,
    state.foreground,
    state.sleeping,
  ].join(':');

const isDenial = (error: unknown) =>
  error instanceof Error &&
  (error.message === 'PANEL_POLICY_DENIED' ||
    ('code' in error && error.code === 'PANEL_POLICY_DENIED'));

/**
 * Lets the administrator of a wall panel do one thing at a time. Whatever happens to the panel
 * meanwhile (a lock, another policy, sleep) takes the work from them: it ends without a word.
 */
export function createPanelAdminActions(needs: Needs): PanelAdminActions {
  const { runtime, protectedSubmit, acquireBlock, ask } = needs;
  const store = createStore<PanelAdminState>({ error: null, pending: false });
  const lifetime = createGeneration();
  let isActive = false;
  let isRunning = false;
  let closeQuestion: (() => void) | null = null;

  function show(change: Partial<PanelAdminState>) {
    const before = store.getSnapshot();
    const next = { ...before, ...change };
    if (next.error !== before.error || next.pending !== before.pending) store.publish(next);
  }

  function reset() {
    lifetime.next();
    closeQuestion?.();
    show({ error: null, pending: false });
  }

  /** Answers with the check whether the work may go on, which is asked after every wait. */
  function claim(): () => boolean {
    const owner = runtime.captureAdmin();
    const life = lifetime.current();
    return () => {
      const { foreground, sleeping } = runtime.getSnapshot();
      const isOwner = lifetime.isCurrent(life) && runtime.owns(owner, true);
      return isActive && isOwner && foreground && !sleeping;
    };
  }

  const isBusy = () => isRunning || closeQuestion !== null;

  async function run<T>(
    action: () => T | Promise<T>,
    failure: PanelTextKey = 'storageError',
  ): Promise<PanelActionResult<T>> {
    if (isBusy()) return policyDenied('administrator-busy');
    const isValid = claim();
    if (!isValid()) return policyDenied('administrator-or-lifetime');
    isRunning = true;
    show({ error: null, pending: true });
    try {
      runtime.assertAdmin();
      const value = await protectedSubmit(() => {
        if (isValid()) return action();
        throw Object.assign(new Error('PANEL_POLICY_DENIED'), policyDenied('stale-owner'));
      });
      return isValid() ? { ok: true, value } : policyDenied('stale-owner');
    } catch (error) {
      if (!isValid()) return policyDenied('stale-owner');
      const denied = isDenial(error);
      const message = panelText(denied ? 'denied' : failure);
      show({ error: message });
      return denied
        ? policyDenied('administrator')
        : { ok: false, type: 'PanelActionError', message };
    } finally {
      isRunning = false;
      show({ pending: isBusy() });
    }
  }

  function confirm({
    title,
    message = title,
    onAccept,
    failure = 'storageError',
    destructive = false,
  }: PanelQuestion): boolean {
    if (isBusy()) return false;
    const isValid = claim();
    if (!isValid()) return false;
    let release = () => {};
    let withdraw = () => {};
    const close = () => {
      if (closeQuestion !== close) return;
      closeQuestion = null;
      withdraw();
      release();
      show({ pending: isRunning });
    };
    closeQuestion = close;
    try {
      runtime.assertAdmin();
      release = acquireBlock('panel-administrator-confirmation');
      show({ error: null, pending: true });
      withdraw = ask(title, message, [
        { text: panelText('cancel'), style: 'cancel', onPress: close },
        {
          text: title,
          style: destructive ? 'destructive' : 'default',
          onPress() {
            const isAccepted = closeQuestion === close && isValid();
            close();
            if (isAccepted) void run(onAccept, failure);
          },
        },
      ]);
      return true;
    } catch {
      close();
      if (isValid()) show({ error: panelText(failure) });
      return false;
    }
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    run,
    confirm,
    clearError: () => show({ error: null }),
    start() {
      let stamp = stampOf(runtime.getSnapshot());
      const unsubscribe = runtime.subscribe((state) => {
        const next = stampOf(state);
        if (next === stamp) return;
        stamp = next;
        reset();
      });
      isActive = true;
      reset();
      return () => {
        unsubscribe();
        isActive = false;
        reset();
      };
    },
  };
}
