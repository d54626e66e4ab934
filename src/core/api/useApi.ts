import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from '../shapes/useStore';
import { createApiBinding, type Endpoint } from './apiBinding';

/** For what people do: `request` never rejects, and a failure carries a text for them. */
export function useApi<Args extends readonly unknown[]>(endpoint: Endpoint<Args>) {
  const [binding] = useState(() => createApiBinding(endpoint));
  useLayoutEffect(() => binding.configure(endpoint), [binding, endpoint]);
  useEffect(() => binding.attach(), [binding]);
  const { request, cancel, reset } = binding;
  return { ...useStore(binding), request, cancel, reset };
}
