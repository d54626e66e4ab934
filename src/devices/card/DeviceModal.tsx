import { useRef, type ReactNode } from 'react';
import {
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type PressableInstance,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { paddingEnd, row, select, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { Sheet } from '../../ui/dialogs/Sheet';
import { useAsOfText } from '../../ui/state/useAsOfText';
import {
  RESPONSIVE_MODAL_MAX_WIDTH,
  RESPONSIVE_MODAL_WIDE_MAX_WIDTH,
  responsiveModalLayout,
} from '../../ui/surface/responsiveModalLayout';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { DeviceFirmwareNotice } from '../firmware/DeviceFirmwareNotice';

export interface DeviceModalProps {
  visible: boolean;
  /** Only ever called with false: whoever shows the dialog opens it. */
  setVisible: (visible: boolean) => void;
  title?: string;
  subtitle?: string;
  icon?: IconName;
  iconType?: IconFamily;
  /** For content that needs more width than text does. */
  wide?: boolean;
  /** False for content that scrolls by itself. */
  scrollable?: boolean;
  /** Takes all the height that a dialog may have. */
  fill?: boolean;
  children?: ReactNode;
}

/** Everything that one device shows and does. */
export function DeviceModal({
  visible,
  setVisible,
  title,
  subtitle,
  icon,
  iconType,
  wide = false,
  scrollable = true,
  fill = false,
  children,
}: DeviceModalProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const about = useAsOfText() ?? subtitle;
  const closeRef = useRef<PressableInstance>(null);
  const afterClose = useRef<(() => void) | null>(null);
  const height = useFullHeight(fill, wide);

  function close(): void {
    afterClose.current = null;
    setVisible(false);
  }
  /** A screen that opened under the dialog would stay hidden by it. */
  function leaveFor(open: () => void): void {
    afterClose.current = open;
    setVisible(false);
  }

  return (
    <Sheet
      visible={visible}
      onClose={close}
      onClosed={() => {
        const next = afterClose.current;
        afterClose.current = null;
        next?.();
      }}
      label={title ?? i18n.t('home.openDeviceDetails')}
      initialFocusRef={closeRef}
      maxWidth={wide ? RESPONSIVE_MODAL_WIDE_MAX_WIDTH : RESPONSIVE_MODAL_MAX_WIDTH}
      style={height}
    >
      {title ? (
        <View style={styles.header}>
          {icon && !large ? (
            <View style={styles.icon}>
              <AppIcon name={icon} type={iconType} size={24} color={theme.accent} />
            </View>
          ) : null}
          <View style={styles.texts}>
            <AppText role="heading" aria-level={2} style={styles.title}>
              {title}
            </AppText>
            {about ? <AppText style={styles.subtitle}>{about}</AppText> : null}
          </View>
        </View>
      ) : null}
      <DeviceFirmwareNotice variant="modal" onOpenUpdate={leaveFor} />
      {scrollable ? (
        <ScrollView
          showsVerticalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          style={styles.scroll}
          contentContainerStyle={styles.content}
        >
          {children}
        </ScrollView>
      ) : (
        <View style={styles.fixed}>{children}</View>
      )}
      <AppPressable
        ref={closeRef}
        accessibilityLabel={i18n.t('public.close')}
        onPress={close}
        style={styles.close}
      >
        <AppIcon name="close" size={24} color={theme.textSecondary} />
      </AppPressable>
    </Sheet>
  );
}

function useFullHeight(fill: boolean, wide: boolean) {
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  return fill && { height: responsiveModalLayout({ ...window, insets, wide }).maxHeight };
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    header: {
      minHeight: 64,
      paddingBottom: space.medium,
      marginBottom: space.medium,
      ...paddingEnd(48),
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderBottomWidth: 1,
      borderBottomColor: theme.divider,
    },
    icon: {
      padding: space.small + 2,
      borderRadius: radius.medium,
      backgroundColor: withAlpha(theme.accent, 0x1f),
    },
    texts: { flex: 1 },
    title: { fontFamily: font.bold, fontSize: textSize.title, textAlign: textStart() },
    subtitle: { fontSize: textSize.note, color: theme.textSecondary, textAlign: textStart() },
    // Reaches into the sheet's margins: a lit tile is a little larger than its cell, and would be cut.
    scroll: { flexGrow: 0, flexShrink: 1, marginHorizontal: -space.small },
    content: {
      flexGrow: 1,
      alignItems: 'center',
      paddingHorizontal: space.small,
      paddingTop: space.small,
      paddingBottom: 20,
    },
    fixed: { flex: 1 },
    close: {
      position: 'absolute',
      top: space.small,
      ...select({ left: space.small }, { right: space.small }),
      width: touchSize,
      height: touchSize,
      borderRadius: touchSize / 2,
      alignItems: 'center',
      justifyContent: 'center',
    },
  });
