import { useActiveTheme } from '../../theme/ThemeProvider';
import type { RefreshedList } from './refreshLifecycle';
import { usePullToRefresh } from './usePullToRefresh';
import { useRefreshLifecycle } from './useRefreshLifecycle';

/** Pulling a list to refresh it: spread the result onto whatever scrolls. */
export function useListRefresh<T>(list: RefreshedList<T>) {
  const { theme } = useActiveTheme();
  const lifecycle = useRefreshLifecycle(list);
  const { refreshProps } = usePullToRefresh({
    ...lifecycle,
    onRefresh: list.onRefresh && (() => void lifecycle.refresh()),
    tint: theme.accent,
  });
  return refreshProps;
}
