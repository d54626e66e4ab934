import type { ReactElement } from 'react';
import type { RefreshControlProps } from 'react-native';
import { AppRefreshControl } from './AppRefreshControl';

interface Settings {
  refreshing: boolean;
  /** Without it the list cannot be pulled. */
  onRefresh?: () => void;
  tint?: string;
  /** A new one replaces the control, which ends a spinner that hangs. */
  refreshKey?: number;
}

/** Spread `refreshProps` onto whatever scrolls. */
export function usePullToRefresh({ refreshing, onRefresh, tint, refreshKey = 0 }: Settings): {
  refreshProps: { refreshControl?: ReactElement<RefreshControlProps> };
} {
  if (!onRefresh) return { refreshProps: {} };
  const control = (
    <AppRefreshControl
      key={`refresh-${refreshKey}`}
      refreshing={refreshing}
      onRefresh={onRefresh}
      tint={tint}
    />
  );
  return { refreshProps: { refreshControl: control } };
}
