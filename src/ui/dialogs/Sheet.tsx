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
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { usePanelFloat } from '../../core/panel/panelContexts';
import { withAlpha } from '../../theme/color';
import { radius, space } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { focusControl } from '../accessibility/focusControl';
import { returnFocus } from '../accessibility/returnFocus';
import { useReducedMotion } from '../accessibility/useReducedMotion';
import { useTap } from '../buttons/useTap';
import { GestureRoot } from '../motion/GestureRoot';
import { MotionView, type Motion } from '../motion/MotionView';
import { GlassView } from '../surface/GlassView';
import {
  RESPONSIVE_MODAL_MAX_WIDTH,
  responsiveModalLayout,
} from '../surface/responsiveModalLayout';
import { useBackPress } from '../surface/useBackPress';
import { FlashHost } from './FlashHost';

export interface SheetProps {
  /** Whoever shows the sheet closes it: `onClose` only asks for that. */
  visible: boolean;
  /** Back, Escape or a press beside the sheet. */
  onClose: () => void;
  /** Called once the sheet has left the screen. */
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
  const onTouch = usePanelFloat(visible, rest.onClose);
  if (!shown) return null;
  return (
    <OpenSheet
      {...rest}
      visible={visible}
      onTouch={onTouch}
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
  onTouch,
}: SheetProps & { onClosed: () => void; onTouch: () => void }) {
  const { theme } = useActiveTheme();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const layout = responsiveModalLayout({
    ...window,
    insets,
    wide: maxWidth > RESPONSIVE_MODAL_MAX_WIDTH,
  });
  const centered = layout.centered && !docked;
  const tap = useTap();
  const { backdrop, sheet } = useSheetMotion(visible, centered ? 'middle' : 'bottom', onClosed);
  const size = { maxWidth: Math.min(maxWidth, layout.maxWidth), maxHeight: layout.maxHeight };
  useLayoutEffect(() => () => void setTimeout(returnFocus), []);
  // Android hands its back button to the sheet's window by itself; in a browser the sheet has to take it.
  useBackPress(onClose);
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
      <GestureRoot style={styles.root}>
        <KeyboardAvoidingView
          behavior="padding"
          style={[styles.window, centered && styles.centered]}
          onStartShouldSetResponderCapture={() => {
            onTouch();
            return false;
          }}
        >
          <MotionView
            motion={backdrop.motion}
            style={[
              StyleSheet.absoluteFill,
              { backgroundColor: centered ? theme.overlay : theme.glassScrim },
              backdrop.place,
            ]}
          />
          {/* Not a Pressable, which would take the focus and be read out. */}
          <View
            style={StyleSheet.absoluteFill}
            onStartShouldSetResponder={() => true}
            onResponderGrant={tap.begins}
            onResponderRelease={(event) => {
              if (tap.ends(event)) onClose();
            }}
          />
          <MotionView
            accessibilityViewIsModal
            onAccessibilityEscape={onClose}
            motion={sheet.motion}
            style={[styles.frame, size, sheet.place]}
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
          </MotionView>
        </KeyboardAvoidingView>
        <FlashHost />
      </GestureRoot>
    </Modal>
  );
}

const OPEN_MS = 260;
const CLOSE_MS = 220;

/** Where the sheet is when it is closed, and when it is open. */
const PATHS = {
  bottom: [{ transform: [{ translateY: '100%' }] }, { transform: [{ translateY: '0%' }] }],
  middle: [
    { opacity: 0, transform: [{ translateY: 24 }] },
    { opacity: 1, transform: [{ translateY: 0 }] },
  ],
  none: [{ opacity: 0 }, { opacity: 1 }],
} satisfies Record<string, [ViewStyle, ViewStyle]>;

function waysOf([away, here]: [ViewStyle, ViewStyle]) {
  const change: Motion = {
    transitionProperty: ['opacity', 'transform'],
    transitionDuration: CLOSE_MS,
    transitionTimingFunction: 'ease-in-out',
  };
  const come: Motion = {
    ...change,
    animationName: { from: away, to: here },
    animationDuration: OPEN_MS,
    animationTimingFunction: 'ease-out',
  };
  return { away, here, come, change };
}
const WAYS = {
  bottom: waysOf(PATHS.bottom),
  middle: waysOf(PATHS.middle),
  none: waysOf(PATHS.none),
};

function useSheetMotion(visible: boolean, from: 'bottom' | 'middle', onClosed: () => void) {
  // A sheet that is opened again while it closes turns round where it is.
  const [comes, setComes] = useState(true);
  if (comes && !visible) setComes(false);
  useEffect(() => {
    if (visible) return;
    const end = setTimeout(onClosed, CLOSE_MS);
    return () => clearTimeout(end);
    // oxlint-disable-next-line react/exhaustive-deps
  }, [visible]);
  const moved = ({ away, here, come, change }: (typeof WAYS)['none']) => ({
    motion: comes ? come : change,
    place: visible ? here : away,
  });
  // Who wants less motion gets the fade alone.
  const way = useReducedMotion() ? 'none' : from;
  return { backdrop: moved(WAYS.none), sheet: moved(WAYS[way]) };
}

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
