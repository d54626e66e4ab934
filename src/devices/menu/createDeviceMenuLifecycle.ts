/*
 * Loads the details of one card's device, checks the rights to act on it and deletes it,
 * publishing progress in a store. The input is read anew at each decision, and its key together
 * with a generation number forms an owner, which tells whether an answer still belongs to the
 * present surroundings. At most one load and one deletion are held at a time, and later callers
 * join them. A deletion goes through `authorize`, which loads again before the delete request is
 * sent. Closing, disposing or a changed key resets everything, and overtaken work then resolves as
 * cancelled instead of publishing.
 */
import type { ApiRequestOptions, ApiResponse } from '../../core/api/response';
import type { Registration, ResourceId } from '../../core/model/types';
import { createGeneration } from '../../core/shapes/generation';
import { createStore } from '../../core/shapes/store';
import type { PlainTextKey } from '../../i18n/i18n';
import {
  type DeviceMenuInput,
  deviceMenuOwnerKey,
  mergeDeviceMenuDetail,
  validDeviceMenuDetail,
} from './deviceMenuDetail';
import {
  type DeviceMenuAction,
  deviceMenuPermission,
  type DeviceMenuVerdict,
} from './deviceMenuPermission';

/** Who asked, and in which surroundings. */
export interface DeviceMenuOwner {
  readonly key: string;
  /**
   * Tells apart two openings in the same surroundings: closing and reopening leaves the key equal,
   * but moves the generation on.
   */
  readonly generation: number;
}

export interface DeviceMenuSnapshot {
  /** The surroundings that the data was loaded in. */
  readonly key: string | null;
  readonly status: 'idle' | 'loading' | 'ready' | 'error' | 'permission' | 'deleting';
  /**
   * Null except while ready or deleting, so a failed or running load leaves no old details to act
   * on.
   */
  readonly data: Registration | null;
  /** Says why the last request failed. */
  readonly messageKey: PlainTextKey | null;
}

/** Overtaken: there is nothing to show or to do. */
interface Cancelled {
  ok: false;
  cancelled: true;
}
/**
 * The optional undefined fields let callers test `cancelled` or `reason` on the whole union and
 * have the type narrowed.
 */
interface Failed {
  ok: false;
  cancelled?: undefined;
  reason?: undefined;
  messageKey: PlainTextKey;
}
export type DeviceMenuRefusal = Extract<DeviceMenuVerdict, { ok: false }> & {
  cancelled?: undefined;
  owner: DeviceMenuOwner;
};
export type DeviceMenuFailure = Cancelled | Failed | DeviceMenuRefusal;

type Loaded = { ok: true; data: Registration } | Cancelled | Failed;
export type DeviceMenuAuthorization =
  { ok: true; data: Registration; owner: DeviceMenuOwner } | DeviceMenuFailure;
export type DeviceMenuRemoval = { ok: true } | DeviceMenuFailure;

type Request = (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse>;

interface Flight<Result> {
  controller: AbortController;
  result: Promise<Result>;
}

const CANCELLED: Cancelled = { ok: false, cancelled: true };

/** What stands behind the action menu of one card: its device's details, rights and deletion. */
export function createDeviceMenuLifecycle({
  getInput,
  requestDetail,
  deleteDetail,
}: {
  /** Asked at every decision. */
  getInput: () => DeviceMenuInput;
  requestDetail: Request;
  deleteDetail: Request;
}) {
  // A null key differs from every owner key, which is a string, so the first `sync` or load starts
  // with a reset.
  const store = createStore<DeviceMenuSnapshot>({
    key: null,
    status: 'idle',
    data: null,
    messageKey: null,
  });
  const generation = createGeneration();
  let isDisposed = false;
  let loading: Flight<Loaded> | null = null;
  let deleting: Flight<DeviceMenuRemoval> | null = null;

  const publish = (fields: Partial<DeviceMenuSnapshot>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  const ownerKey = () => deviceMenuOwnerKey(getInput());
  const capture = (): DeviceMenuOwner => ({ key: ownerKey(), generation: generation.current() });
  // The key contains `active` too, but an owner captured while the card was inactive would match
  // it, hence the separate check.
  const current = (owner: DeviceMenuOwner) =>
    !isDisposed &&
    getInput().active &&
    owner.key === ownerKey() &&
    generation.isCurrent(owner.generation);

  // Clearing both flights matters as much as aborting them: a later call would otherwise join the
  // aborted one and be cancelled with it. Storing the new key keeps `sync` quiet until the
  // surroundings change again.
  function reset(): void {
    generation.next();
    loading?.controller.abort();
    deleting?.controller.abort();
    loading = null;
    deleting = null;
    publish({ key: ownerKey(), status: 'idle', data: null, messageKey: null });
  }

  function sync(): void {
    if (!isDisposed && store.getSnapshot().key !== ownerKey()) reset();
  }

  // `force` passes over data that is ready, and `fresh` also resets first. Neither starts a second
  // request while a load is running.
  async function load(force = false, fresh = false): Promise<Loaded> {
    if (isDisposed || !getInput().active) return CANCELLED;
    // Must come before joining, or the caller could be given a load that was started for other
    // surroundings.
    sync();
    if (loading) return loading.result;
    const { status, data } = store.getSnapshot();
    if (!force && status === 'ready' && data) return { ok: true, data };
    // `authorize` never asks for this: during a deletion, a reset would outdate the owner and
    // abort the very flight that waits for this load.
    if (fresh) reset();
    const flight = launch((signal) => readDetail(capture(), getInput(), signal));
    loading = flight;
    publish({ status: 'loading', data: null, messageKey: null });
    const result = await flight.result;
    // After a reset a newer load may have taken the place, which must not be cleared by the older
    // one.
    if (loading === flight) loading = null;
    return result;
  }

  async function readDetail(
    owner: DeviceMenuOwner,
    input: DeviceMenuInput,
    signal: AbortSignal,
  ): Promise<Loaded> {
    const reply = await answer(requestDetail, input.registration.pk, signal);
    // Leaves before publishing, so a late reply cannot overwrite what the store holds for newer
    // surroundings.
    if (!reply || !current(owner)) return CANCELLED;
    if (!reply.ok || !validDeviceMenuDetail(reply.data, input)) {
      return fail(reply.ok ? 'requestState.invalidMessage' : failureMessage(reply));
    }
    const data = mergeDeviceMenuDetail(input, reply.data);
    publish({ status: 'ready', data, messageKey: null });
    return { ok: true, data };
  }

  function fail(messageKey: PlainTextKey): Failed {
    const isForbidden = messageKey === 'requestState.permissionMessage';
    publish({ status: isForbidden ? 'permission' : 'error', data: null, messageKey });
    return { ok: false, messageKey };
  }

  /** Whether the user may take the action, by the newest detail. */
  async function authorize(
    action: DeviceMenuAction,
    asked?: DeviceMenuOwner,
    force = false,
  ): Promise<DeviceMenuAuthorization> {
    // Checked before loading, so an overtaken question costs no request, and again afterwards,
    // since the surroundings may change during the wait.
    if (asked && !current(asked)) return CANCELLED;
    const loaded = await load(force);
    if (!loaded.ok) return loaded;
    // Captured only after the load, because that may itself reset and move the generation on.
    const owner = asked ?? capture();
    if (!current(owner)) return CANCELLED;
    const verdict = deviceMenuPermission(loaded.data, action, getInput().panelEnabled);
    return verdict.ok ? { ok: true, data: loaded.data, owner } : { ...verdict, owner };
  }

  // A call during a running deletion gets that deletion's result; its own owner is not looked at.
  async function remove(owner: DeviceMenuOwner): Promise<DeviceMenuRemoval> {
    if (deleting) return deleting.result;
    const flight = launch((signal) => removeDetail(owner, signal));
    deleting = flight;
    const result = await flight.result;
    if (deleting === flight) deleting = null;
    return result;
  }

  async function removeDetail(
    owner: DeviceMenuOwner,
    signal: AbortSignal,
  ): Promise<DeviceMenuRemoval> {
    // The rights may have changed while the person was asked.
    const authorized = await authorize('delete', owner, true);
    if (!authorized.ok) return authorized;
    publish({ status: 'deleting' });
    const reply = await answer(deleteDetail, authorized.data.pk, signal);
    // Once the request has gone out, a cancelled result does not tell whether the service deleted
    // the device.
    if (!reply || !current(owner)) return CANCELLED;
    if (reply.ok) {
      publish({ status: 'ready' });
      return { ok: true };
    }
    const messageKey = failureMessage(reply);
    // Unlike in `fail`, the status is 'error' for a 403 as well; only the message differs.
    publish({ status: 'error', data: null, messageKey });
    return { ok: false, messageKey };
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    /** Drops what was loaded in other surroundings. */
    sync,
    capture,
    current,
    // Hides `force` and `fresh` from callers.
    load: () => load(),
    authorize,
    remove,
    /** Loads afresh, unless a load is under way. */
    open: () => load(true, true),
    close: reset,
    activate(): void {
      // Must precede `sync`, which does nothing while disposed.
      isDisposed = false;
      sync();
    },
    dispose(): void {
      reset();
      isDisposed = true;
    },
  };
}

/** Starts in a later step, when the caller holds the flight. */
function launch<Result>(run: (signal: AbortSignal) => Promise<Result>): Flight<Result> {
  const controller = new AbortController();
  return { controller, result: Promise.resolve().then(() => run(controller.signal)) };
}

/** Null when nobody waits for the answer any more. */
async function answer(
  request: Request,
  pk: ResourceId,
  signal: AbortSignal,
): Promise<ApiResponse | null> {
  // A reset between launch and this point has already aborted the signal, so nothing is sent.
  if (signal.aborted) return null;
  const reply = await request(pk, { signal });
  // Looks at the signal again, because a request may still resolve after it was aborted.
  return signal.aborted || reply.cancelled || reply.stale ? null : reply;
}

function failureMessage({ status }: ApiResponse): PlainTextKey {
  return status === 403 ? 'requestState.permissionMessage' : 'requestState.errorMessage';
}
