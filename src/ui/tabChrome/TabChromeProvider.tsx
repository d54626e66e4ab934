import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { miniPlayerClearance, tabBarClearance, VOICE_SIZE } from './tabBarLayout';

interface TabChrome {
  miniPlayerHeight: number;
  setMiniPlayerHeight: (height: number) => void;
  /** The microphone has no place in the bar, and stands on it. */
  isVoiceAbove: boolean;
  setVoiceAbove: (isAbove: boolean) => void;
}

const TabChromeContext = createContext<TabChrome>({
  miniPlayerHeight: 0,
  setMiniPlayerHeight: () => undefined,
  isVoiceAbove: false,
  setVoiceAbove: () => undefined,
});

/** Carries the height of what floats with the tab bar from the bar to the screens beneath it. */
export function TabChromeProvider({ children }: { children: ReactNode }) {
  const [miniPlayerHeight, setMiniPlayerHeight] = useState(0);
  const [isVoiceAbove, setVoiceAbove] = useState(false);
  const chrome = useMemo(
    () => ({ miniPlayerHeight, setMiniPlayerHeight, isVoiceAbove, setVoiceAbove }),
    [miniPlayerHeight, isVoiceAbove],
  );
  return <TabChromeContext value={chrome}>{children}</TabChromeContext>;
}

export function useTabChrome(): TabChrome {
  return useContext(TabChromeContext);
}

/** The space that a tab's screen leaves free at the end of its scrolling content. */
export function useTabBarSpace(): number {
  const { bottom } = useSafeAreaInsets();
  const { miniPlayerHeight, isVoiceAbove } = useTabChrome();
  const voice = isVoiceAbove ? VOICE_SIZE : 0;
  return tabBarClearance(bottom) + miniPlayerClearance(miniPlayerHeight) + voice;
}
