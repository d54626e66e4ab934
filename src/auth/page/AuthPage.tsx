import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { RESPONSIVE_MODAL_BREAKPOINT } from '../../ui/surface/responsiveModalLayout';

interface Props {
  title: string;
  subtitle?: string;
  /** In place of leaving the screen. */
  onBack?: () => void;
  /** Belongs to the subtitle. */
  underTitle?: ReactNode;
  children: ReactNode;
}

/** One column, header and content alike, that a tablet does not draw apart. */
export function AuthPage({ title, subtitle, onBack, underTitle, children }: Props) {
  const { width, height } = useWindowDimensions();
  const isTablet = Math.min(width, height) >= RESPONSIVE_MODAL_BREAKPOINT;
  return (
    <AppScreen>
      <View style={[styles.column, isTablet && styles.onTablet]}>
        <AppHeader
          back
          title={title}
          subtitle={subtitle}
          onBackPress={onBack}
          style={styles.header}
        >
          {underTitle}
        </AppHeader>
        {children}
      </View>
    </AppScreen>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, width: '100%', maxWidth: 520 },
  onTablet: { paddingTop: 64 },
  // The margin of the form beneath.
  header: { paddingHorizontal: 20 },
});
