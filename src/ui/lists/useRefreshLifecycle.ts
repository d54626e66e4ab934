import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from '../../core/shapes/useStore';
import { createRefreshLifecycle, type RefreshedList } from './refreshLifecycle';

/** Hand the result to `usePullToRefresh`. Leaving the screen ends a refresh. */
export function useRefreshLifecycle<T>(list: RefreshedList<T>) {
  const [lifecycle] = useState(() => createRefreshLifecycle(list));
  useLayoutEffect(() => lifecycle.configure(list));
  useEffect(() => () => void lifecycle.cancel('unmounted'), [lifecycle]);
  useFocusEffect(useCallback(() => () => void lifecycle.cancel('blurred'), [lifecycle]));
  const { refresh, cancel } = lifecycle;
  return { ...useStore(lifecycle), refresh, cancel };
}
