import { type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View, type PressableInstance } from 'react-native';
import { ltrLayout } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { font, space, textSize, touchSize } from '../../../theme/measures';
import { useActiveTheme } from '../../../theme/ThemeProvider';
import { focusControl } from '../../../ui/accessibility/focusControl';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { useLargeText } from '../../../ui/text/useLargeText';

interface Props {
  title: string;
  onClose: () => void;
  /** False for content that scrolls by itself. */
  scrollable?: boolean;
  children: ReactNode;
}

/** One step of adding something to a scene. The sheet around it stays from step to step. */
export function SheetFrame({ title, onClose, scrollable = true, children }: Props) {
  const { theme } = useActiveTheme();
  const large = useLargeText();
  const closeButton = useRef<PressableInstance>(null);
  // The button that led here has gone, and the keyboard's focus with it.
  useEffect(() => focusControl(closeButton.current), []);
  return (
    <View style={styles.frame}>
      <View style={styles.header}>
        <AppPressable
          ref={closeButton}
          accessibilityLabel={i18n.t('public.close')}
          onPress={onClose}
          style={styles.side}
        >
          <AppIcon name="close" size={22} color={theme.textPrimary} />
        </AppPressable>
        <AppText
          role="heading"
          aria-level={2}
          numberOfLines={large ? undefined : 2}
          style={styles.title}
        >
          {title}
        </AppText>
        <View style={styles.side} />
      </View>
      {scrollable ? (
        <ScrollView
          showsVerticalScrollIndicator={false}
          nestedScrollEnabled
          keyboardShouldPersistTaps="handled"
          style={styles.scroll}
          contentContainerStyle={styles.content}
        >
          {children}
        </ScrollView>
      ) : (
        children
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexShrink: 1 },
  header: { ...ltrLayout, flexDirection: 'row', alignItems: 'center', minHeight: 56 },
  side: {
    width: touchSize,
    height: touchSize,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: touchSize / 2,
  },
  title: { flex: 1, fontFamily: font.bold, fontSize: textSize.title, textAlign: 'center' },
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { gap: space.medium, paddingVertical: space.small, paddingHorizontal: space.hair },
});
