import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { miniPlayerClearance, tabBarClearance } from './tabBarLayout';

interface TabChrome {
  miniPlayerHeight: number;
  setMiniPlayerHeight: (height: number) => void;
}

const TabChromeContext = createContext<TabChrome>({
  miniPlayerHeight: 0,
  setMiniPlayerHeight: () => undefined,
});

/** Carries the height of what floats with the tab bar from the bar to the screens beneath it. */
export function TabChromeProvider({ children }: { children: ReactNode }) {
  const [miniPlayerHeight, setMiniPlayerHeight] = useState(0);
  const chrome = useMemo(() => ({ miniPlayerHeight, setMiniPlayerHeight }), [miniPlayerHeight]);
  return <TabChromeContext value={chrome}>{children}</TabChromeContext>;
}

export function useTabChrome(): TabChrome {
  return useContext(TabChromeContext);
}

/** The space that a tab's screen leaves free at the end of its scrolling content. */
export function useTabBarSpace(): number {
  const { bottom } = useSafeAreaInsets();
  return tabBarClearance(bottom) + miniPlayerClearance(useTabChrome().miniPlayerHeight);
}
