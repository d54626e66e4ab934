import { RefreshControl, type RefreshControlProps } from 'react-native';

export type AppRefreshControlProps = Pick<
  RefreshControlProps,
  'refreshing' | 'onRefresh' | 'enabled'
> & {
  tint?: string;
};

/** Goes into the `refreshControl` of whatever scrolls. */
export function AppRefreshControl({ tint, ...props }: AppRefreshControlProps) {
  // The list clones this element and adds what it scrolls, so everything must pass through.
  return <RefreshControl {...props} tintColor={tint} colors={tint ? [tint] : undefined} />;
}
