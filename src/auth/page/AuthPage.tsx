import { createContext, type ReactNode, useCallback, useRef } from 'react';
import { ScrollView, StyleSheet, type ScrollViewInstance, useWindowDimensions } from 'react-native';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { RESPONSIVE_MODAL_BREAKPOINT } from '../../ui/surface/responsiveModalLayout';
import { useBackPress } from '../../ui/surface/useBackPress';
import { useShortWindow } from '../../ui/surface/useShortWindow';

interface Props {
  title: string;
  subtitle?: string;
  /** Called in place of leaving the screen, by the arrow in the header and by the phone's own button. */
  onBack?: () => void;
  /** Belongs to the subtitle. */
  underTitle?: ReactNode;
  children: ReactNode;
}

/** Brings the beginning of the page into sight. */
export const ShowPageTop = createContext(() => {});

/** One column, header and content alike, that a tablet does not draw apart. */
export function AuthPage({ title, subtitle, onBack, underTitle, children }: Props) {
  const { width, height } = useWindowDimensions();
  const isTablet = Math.min(width, height) >= RESPONSIVE_MODAL_BREAKPOINT;
  const scrollsAway = useShortWindow();
  const page = useRef<ScrollViewInstance>(null);
  const showTop = useCallback(() => page.current?.scrollTo({ y: 0 }), []);
  useBackPress(onBack);
  return (
    <AppScreen>
      <ScrollView
        ref={page}
        scrollEnabled={scrollsAway}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.column}
        contentContainerStyle={[
          scrollsAway ? styles.asLongAsNeeded : styles.asHighAsTheScreen,
          isTablet && styles.onTablet,
        ]}
      >
        <AppHeader
          back
          title={title}
          subtitle={subtitle}
          onBackPress={onBack}
          style={styles.header}
        >
          {underTitle}
        </AppHeader>
        <ShowPageTop value={showTop}>{children}</ShowPageTop>
      </ScrollView>
    </AppScreen>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, width: '100%', maxWidth: 520 },
  asLongAsNeeded: { flexGrow: 1 },
  asHighAsTheScreen: { flex: 1 },
  onTablet: { paddingTop: 64 },
  // The same margin as that of the form beneath.
  header: { paddingHorizontal: 20 },
});
