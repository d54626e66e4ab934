import { NavigationContainerRefContext } from '@react-navigation/native';
import { use, useEffect, useRef, useState, type Ref } from 'react';
import { ScrollView, StyleSheet, View, type PressableInstance } from 'react-native';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppText } from '../text/AppText';
import { dialogQueue, type Dialog, type DialogButton } from './dialogQueue';
import { openScreens } from './openScreens';
import { Sheet } from './Sheet';

/** Draws what `showAlert` asks, one question after another. The app mounts one. */
export function DialogHost() {
  const root = use(NavigationContainerRefContext);
  useEffect(() => root && dialogQueue.followScreens(openScreens(root)), [root]);
  const current = useStore(dialogQueue, (waiting) => waiting[0]);
  // An answered question stays drawn until it has left the screen.
  const [drawn, setDrawn] = useState(current);
  if (current && !drawn) setDrawn(current);
  if (!drawn) return null;
  return (
    <AlertSheet
      key={drawn.id}
      dialog={drawn}
      visible={drawn === current}
      onClosed={() => setDrawn(undefined)}
    />
  );
}

interface Props {
  dialog: Dialog;
  visible: boolean;
  onClosed: () => void;
}

function AlertSheet({ dialog, visible, onClosed }: Props) {
  const styles = useThemedStyles(makeStyles);
  const cancelRef = useRef<PressableInstance>(null);
  return (
    <Sheet
      visible={visible}
      onClose={() => dialogQueue.dismiss(dialog)}
      onClosed={onClosed}
      label={dialog.title}
      initialFocusRef={cancelRef}
      maxWidth={420}
    >
      <AppText role="heading" aria-level={2} style={styles.title}>
        {dialog.title}
      </AppText>
      {dialog.message ? (
        <ScrollView style={styles.body}>
          {/* Blanks around a line break would indent the next line. */}
          <AppText style={styles.message}>{dialog.message.replace(/ *\n */g, '\n')}</AppText>
        </ScrollView>
      ) : null}
      <View style={styles.buttons}>
        {dialog.buttons.map((button) => (
          <AlertButton
            key={button.text}
            button={button}
            onPress={() => dialogQueue.press(dialog, button)}
            ref={button.style === 'cancel' ? cancelRef : undefined}
          />
        ))}
      </View>
    </Sheet>
  );
}

interface AlertButtonProps {
  button: DialogButton;
  onPress: () => void;
  ref?: Ref<PressableInstance>;
}

function AlertButton({ button, onPress, ref }: AlertButtonProps) {
  const styles = useThemedStyles(makeStyles);
  const kind = button.style ?? 'default';
  return (
    <AppPressable
      ref={ref}
      accessibilityLabel={button.text}
      onPress={onPress}
      style={[styles.button, styles[kind]]}
    >
      <AppText style={[styles.label, styles[`${kind}Label`]]}>{button.text}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    title: { fontSize: textSize.title, fontFamily: font.bold },
    body: { flexGrow: 0, flexShrink: 1, marginTop: space.small },
    message: { lineHeight: 24, color: theme.textSecondary },
    buttons: { flexDirection: row(), flexWrap: 'wrap', marginTop: space.huge, gap: space.small },
    button: {
      flexGrow: 1,
      flexBasis: 120,
      minHeight: 48,
      padding: space.small,
      borderRadius: radius.medium,
      alignItems: 'center',
      justifyContent: 'center',
    },
    default: { backgroundColor: theme.accent },
    destructive: { backgroundColor: withAlpha(theme.danger, 0x1c) },
    cancel: { backgroundColor: withAlpha(theme.textSecondary, 0x22) },
    label: { textAlign: 'center', fontFamily: font.bold },
    defaultLabel: { color: theme.onAccent },
    destructiveLabel: { color: theme.dangerText },
    cancelLabel: { color: theme.textPrimary },
  });
