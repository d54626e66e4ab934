import { useEffect, useLayoutEffect, useState } from 'react';
import { sessionStore } from '../session/sessionStore';
import { useStore } from '../shapes/useStore';
import type { Endpoint } from './apiBinding';
import { createApiResource, type ResourceOptions } from './apiResource';
import { resourceFlags } from './resourceStates';

export { API_RESOURCE_STATES } from './resourceStates';

const sessionGeneration = () => sessionStore.getSnapshot().generation;

/** For what people look at: it keeps the last valid data through refreshes and failures. */
export function useApiResource<Args extends readonly unknown[], T>(
  endpoint: Endpoint<Args>,
  options: ResourceOptions<T> = {},
) {
  const [resource] = useState(() => createApiResource(endpoint, options, sessionGeneration));
  useLayoutEffect(() => resource.configure(endpoint, options));
  useEffect(() => resource.attach(), [resource]);
  const state = useStore(resource);
  const { request, retry, clearError, cancel, reset } = resource;
  return {
    ...state,
    ...resourceFlags(state.status),
    hasData: state.data !== null,
    request,
    retry,
    clearError,
    cancel,
    reset,
  };
}
