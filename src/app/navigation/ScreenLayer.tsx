import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, View, type ViewInstance } from 'react-native';
import { coverEnd } from '../../ui/accessibility/coverEnd';
import { inertProps } from '../../ui/accessibility/inertProps';
import { returnFocus } from '../../ui/accessibility/returnFocus';
import { ShownPage } from '../../ui/accessibility/shownPage';
import { usePageTitle } from '../../ui/accessibility/usePageTitle';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';

interface Props {
  /** The title of a tab. Other pages are named by their header. */
  title?: string;
  children: ReactNode;
}

/**
 * What stands around every screen. While another one covers it, neither fingers nor keys nor screen
 * readers reach it; once it is back, they go on where they were.
 */
export function ScreenLayer({ title, children }: Props) {
  const isShown = useIsFocused();
  const layer = useRef<ViewInstance>(null);
  const wasCovered = useRef(false);
  useEffect(() => {
    if (isShown && wasCovered.current) returnFocus(layer.current);
    wasCovered.current = !isShown;
  }, [isShown]);
  const covered = useTabBarSpace();
  useEffect(() => coverEnd(layer.current, title ? covered : 0), [title, covered]);
  return (
    <ShownPage value={isShown}>
      <View ref={layer} {...inertProps(!isShown)} style={styles.layer}>
        {children}
        <Title>{title}</Title>
      </View>
    </ShownPage>
  );
}

function Title({ children }: { children?: string }) {
  usePageTitle(children);
  return null;
}

const styles = StyleSheet.create({ layer: { flex: 1 } });
