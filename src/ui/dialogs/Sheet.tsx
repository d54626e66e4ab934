import { useEffect, useLayoutEffect, useState, type ReactNode, type RefObject } from 'react';
import {
  KeyboardAvoidingView,
  Modal,
  StyleSheet,
  useWindowDimensions,
  View,
  type PressableInstance,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, {
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { usePanelIdleBlock } from '../../core/panel/panelContexts';
import { withAlpha } from '../../theme/color';
import { radius, space } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { focusControl } from '../accessibility/focusControl';
import { returnFocus } from '../accessibility/returnFocus';
import { useReducedMotion } from '../accessibility/useReducedMotion';
import { GlassView } from '../surface/GlassView';
import {
  RESPONSIVE_MODAL_MAX_WIDTH,
  responsiveModalLayout,
} from '../surface/responsiveModalLayout';
import { FlashHost } from './FlashHost';

export interface SheetProps {
  /** The owner closes it: `onClose` only asks for that. */
  visible: boolean;
  /** Back, Escape or a press beside the sheet. */
  onClose: () => void;
  /** Once it has left the screen. */
  onClosed?: () => void;
  /** What a screen reader calls it. */
  label: string;
  /** Takes the keyboard's focus when the sheet opens; else its first control does. */
  initialFocusRef?: RefObject<PressableInstance | null>;
  maxWidth?: number;
  /** Without a surface, for content that draws its own. */
  bare?: boolean;
  /** Rises from the bottom of a wide window too. */
  docked?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/**
 * Slides up from the bottom on a phone and stands in the middle of a wider window. It ends where the
 * window does: long content brings its own scrolling view, with `flexShrink`.
 */
export function Sheet({ visible, onClosed, ...rest }: SheetProps) {
  const [shown, setShown] = useState(visible);
  if (visible && !shown) setShown(true);
  usePanelIdleBlock(visible, 'dialog');
  if (!shown) return null;
  return (
    <OpenSheet
      {...rest}
      visible={visible}
      onClosed={() => {
        setShown(false);
        onClosed?.();
      }}
    />
  );
}

function OpenSheet({
  visible,
  onClose,
  onClosed,
  label,
  initialFocusRef,
  maxWidth = 480,
  bare = false,
  docked = false,
  style,
  children,
}: SheetProps & { onClosed: () => void }) {
  const { theme } = useActiveTheme();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const layout = responsiveModalLayout({
    ...window,
    insets,
    wide: maxWidth > RESPONSIVE_MODAL_MAX_WIDTH,
  });
  const centered = layout.centered && !docked;
  const motion = useSheetMotion(visible, centered ? 24 : window.height, onClosed);
  const size = { maxWidth: Math.min(maxWidth, layout.maxWidth), maxHeight: layout.maxHeight };
  useLayoutEffect(() => {
    const back = returnFocus();
    return () => void setTimeout(back);
  }, []);
  const bottom = Math.max(insets.bottom, bare ? space.small : space.large);
  return (
    <Modal
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={label}
      onRequestClose={onClose}
      onShow={() => initialFocusRef && focusControl(initialFocusRef.current)}
    >
      {/* Android draws a Modal in a window of its own: gestures need their root there too. */}
      <GestureHandlerRootView style={styles.root}>
        <KeyboardAvoidingView
          behavior="padding"
          style={[styles.window, centered && styles.centered]}
        >
          <Animated.View
            style={[
              StyleSheet.absoluteFill,
              { backgroundColor: centered ? theme.overlay : theme.glassScrim },
              motion.backdrop,
            ]}
          />
          {/* Not a Pressable, which would take the focus and be read out. */}
          <View
            style={StyleSheet.absoluteFill}
            onStartShouldSetResponder={() => true}
            onResponderRelease={onClose}
          />
          <Animated.View
            accessibilityViewIsModal
            onAccessibilityEscape={onClose}
            style={[styles.frame, size, motion.sheet]}
          >
            {bare ? (
              <View style={[{ paddingBottom: centered ? 0 : bottom }, style]}>{children}</View>
            ) : (
              <GlassView
                strong
                border={centered}
                style={[
                  styles.surface,
                  centered ? styles.dialog : [styles.bottom, { paddingBottom: bottom }],
                  style,
                ]}
              >
                {centered ? null : (
                  <View
                    style={[
                      styles.handle,
                      { backgroundColor: withAlpha(theme.textSecondary, 0x55) },
                    ]}
                  />
                )}
                {children}
              </GlassView>
            )}
          </Animated.View>
        </KeyboardAvoidingView>
        <FlashHost />
      </GestureHandlerRootView>
    </Modal>
  );
}

function useSheetMotion(visible: boolean, distance: number, onClosed: () => void) {
  const opacity = useSharedValue(0);
  const offset = useSharedValue(1);
  // Who wants less motion gets the fade alone. Without any, the second press of a double press would
  // hit what lies under the sheet.
  const way = useReducedMotion() ? 0 : distance;
  useEffect(() => {
    opacity.set(withTiming(visible ? 1 : 0, lasting(visible ? 220 : 180)));
    offset.set(
      withTiming(visible ? 0 : 1, lasting(visible ? 260 : 220), (finished) => {
        // A close that a new opening interrupts leaves the sheet where it is.
        if (finished && !visible) scheduleOnRN(onClosed);
      }),
    );
    // oxlint-disable-next-line react/exhaustive-deps
  }, [visible]);
  return {
    backdrop: useAnimatedStyle(() => ({ opacity: opacity.get() })),
    sheet: useAnimatedStyle(() => ({
      opacity: way < 100 ? opacity.get() : 1,
      transform: [{ translateY: offset.get() * way }],
    })),
  };
}

const lasting = (duration: number) => ({ duration, reduceMotion: ReduceMotion.Never });

const styles = StyleSheet.create({
  root: { flex: 1 },
  window: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  centered: { justifyContent: 'center' },
  frame: { width: '100%' },
  surface: { flexShrink: 1 },
  bottom: {
    paddingHorizontal: space.large,
    paddingTop: space.medium,
    borderTopLeftRadius: radius.sheet,
    borderTopRightRadius: radius.sheet,
  },
  dialog: { padding: space.huge, borderRadius: radius.sheet },
  handle: {
    width: 44,
    height: 4,
    marginBottom: space.medium,
    borderRadius: 2,
    alignSelf: 'center',
  },
});
