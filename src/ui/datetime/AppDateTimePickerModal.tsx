import { useRef, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type PressableInstance } from 'react-native';
import { ltrLayout, row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize, touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { Sheet } from '../dialogs/Sheet';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { FooterButton } from './FooterButton';

interface Props {
  visible: boolean;
  title: string;
  /** Every way of closing without an answer. */
  onCancel: () => void;
  onApply: () => void;
  /** Without it nothing can be cleared. */
  onClear?: () => void;
  applyDisabled?: boolean;
  children: ReactNode;
}

export function AppDateTimePickerModal({
  visible,
  title,
  onCancel,
  onApply,
  onClear,
  applyDisabled = false,
  children,
}: Props) {
  const { theme } = useActiveTheme();
  const closeButton = useRef<PressableInstance>(null);
  return (
    <Sheet
      visible={visible}
      onClose={onCancel}
      label={title}
      initialFocusRef={closeButton}
      maxWidth={560}
    >
      <View style={styles.header}>
        <AppPressable
          ref={closeButton}
          accessibilityLabel={i18n.t('public.close')}
          onPress={onCancel}
          style={styles.close}
        >
          <AppIcon name="close" size={22} color={theme.textPrimary} />
        </AppPressable>
        <AppText role="heading" aria-level={2} style={styles.title}>
          {title}
        </AppText>
        <View style={styles.close} />
      </View>
      <ScrollView
        style={styles.body}
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
      >
        {children}
      </ScrollView>
      <View style={[styles.footer, { flexDirection: row() }]}>
        <FooterButton title={i18n.t('public.cancel')} onPress={onCancel} />
        {onClear ? <FooterButton title={i18n.t('public.clear')} danger onPress={onClear} /> : null}
        <FooterButton
          title={i18n.t('public.apply')}
          primary
          disabled={applyDisabled}
          onPress={onApply}
        />
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  header: { ...ltrLayout, flexDirection: 'row', alignItems: 'center' },
  close: {
    width: touchSize,
    height: touchSize,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: touchSize / 2,
  },
  title: { flex: 1, fontFamily: font.bold, fontSize: textSize.title, textAlign: 'center' },
  body: { flexGrow: 0, marginVertical: space.small },
  footer: { flexWrap: 'wrap', gap: space.small, marginTop: space.small },
});
