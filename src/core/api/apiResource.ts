import { i18n } from '../../i18n/i18n';
import { createGeneration } from '../shapes/generation';
import { createStore } from '../shapes/store';
import { type ApiReply, createApiBinding, type Endpoint } from './apiBinding';
import { CANCELLED } from './http';
import {
  API_RESOURCE_STATES,
  type ApiResourceState,
  defaultValidateResource,
  resourceStatusAfterFailure,
  resourceStatusForData,
} from './resourceStates';

export interface ResourceOptions<T> {
  /** What does not pass counts as a failure of the service. */
  validate?: (data: unknown) => data is T;
  isEmpty?: (data: T) => boolean;
}

export interface ResourceState<T> {
  /** The last valid data; failures leave it in place. */
  data: T | null;
  status: ApiResourceState;
  errorMessage: string | null;
}

const { IDLE, LOADING, REFRESHING, ERROR, PERMISSION } = API_RESOURCE_STATES;

/** What a screen reads from the service and shows. */
export function createApiResource<Args extends readonly unknown[], T>(
  endpoint: Endpoint<Args>,
  options: ResourceOptions<T>,
  sessionGeneration: () => number,
) {
  const initial: ResourceState<T> = { data: null, status: IDLE, errorMessage: null };
  const store = createStore(initial);
  const binding = createApiBinding(endpoint);
  const calls = createGeneration();
  let rules = options;
  let lastArgs: Args | [] = [];

  const change = (fields: Partial<ResourceState<T>>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  const isValid = (data: unknown): data is T => (rules.validate ?? defaultValidateResource)(data);
  const settled = (failure: ApiResourceState) =>
    resourceStatusAfterFailure(store.getSnapshot().data, rules.isEmpty, failure);

  /**
   * A session change drops the calls under way, on a wall panel public ones too. Whoever still waits
   * asks again: once for each change, so this ends.
   */
  async function ask(call: number, args: Args | []): Promise<ApiReply> {
    const generation = sessionGeneration();
    const reply = await binding.request(...args);
    const isDropped = !reply.ok && (reply.cancelled || reply.reason === 'stale-owner');
    const isOvertaken = isDropped && generation !== sessionGeneration();
    return isOvertaken && calls.isCurrent(call) ? ask(call, args) : reply;
  }

  function apply(reply: ApiReply): ApiReply<T> {
    if (!reply.ok) {
      if (reply.cancelled) {
        change({ status: settled(IDLE) });
      } else {
        const status = settled(reply.status === 403 ? PERMISSION : ERROR);
        change({ status, errorMessage: reply.data.error });
      }
      return reply;
    }
    const { data } = reply;
    if (isValid(data)) {
      change({ data, status: resourceStatusForData(data, rules.isEmpty) });
      return { ...reply, data };
    }
    const error = i18n.t('requestState.invalidMessage');
    change({ status: settled(ERROR), errorMessage: error });
    return { ...reply, ok: false, cancelled: false, problem: 'INVALID_RESPONSE', data: { error } };
  }

  async function request(...args: Args | []): Promise<ApiReply<T>> {
    const call = calls.next();
    lastArgs = args;
    const isHeld = store.getSnapshot().data !== null;
    change({ status: isHeld ? REFRESHING : LOADING, errorMessage: null });
    const reply = await ask(call, args);
    return calls.isCurrent(call) ? apply(reply) : { ...reply, ...CANCELLED };
  }

  function cancel(): void {
    calls.next();
    binding.cancel();
    change({ status: settled(IDLE) });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    request: (...args: Args) => request(...args),
    retry: () => request(...lastArgs),
    clearError: () => change({ errorMessage: null }),
    cancel,

    reset: () => {
      cancel();
      lastArgs = [];
      store.publish(initial);
    },

    /** The next request follows these. */
    configure(latest: Endpoint<Args>, latestOptions: ResourceOptions<T>): void {
      binding.configure(latest);
      rules = latestOptions;
    },

    /** Called while the screen is shown. Returns the function that ends it. */
    attach(): () => void {
      const detach = binding.attach();
      return () => {
        detach();
        cancel();
      };
    },
  };
}
