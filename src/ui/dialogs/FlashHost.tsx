import { useEffect, useId } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { sessionStore } from '../../core/session/sessionStore';
import { useStore } from '../../core/shapes/useStore';
import { marginEnd, row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import * as appState from '../../platform/appState';
import { textTone } from '../../theme/color';
import { elevation, font, radius, space, textSize } from '../../theme/measures';
import { legacyColors } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../accessibility/useAnnouncement';
import { useReducedMotion } from '../accessibility/useReducedMotion';
import { AppIconButton } from '../buttons/AppIconButton';
import { MotionView } from '../motion/MotionView';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';
import { flash, type FlashMessage, hosts } from './flash';

/** A warning that comes at night must not run out behind the clock of a wall panel. */
const follow = () =>
  flash.setWatched(appState.isAppActive() && !panelRuntime.getSnapshot().sleeping);
appState.subscribe(follow);
panelRuntime.subscribe(follow);
// Messages for one person must not show to whoever signs in next.
sessionStore.subscribe(({ token }) => {
  if (!token && flash.getSnapshot().length > 0) flash.clear();
});

/** The colours of the messages, darkened until their white words can be read. */
const COLORS = new Map(
  Object.entries(legacyColors).map(([name, color]) => [name, textTone(legacyColors.white, color)]),
);
const ICONS = new Map<string, IconName>([
  ['success', 'check-circle'],
  ['warning', 'warning'],
  ['danger', 'error'],
]);

const come = {
  animationName: {
    from: { opacity: 0, transform: [{ translateY: -12 }] },
    to: { opacity: 1, transform: [{ translateY: 0 }] },
  },
  animationDuration: 180,
};

export function FlashHost() {
  const id = useId();
  useEffect(() => {
    hosts.publish([...hosts.getSnapshot(), id]);
    return () => hosts.publish(hosts.getSnapshot().filter((host) => host !== id));
  }, [id]);
  const uppermost = useStore(hosts, (all) => all.at(-1) === id);
  // One at a time: more would cover the tabs for as long as it takes to read them all.
  const message = useStore(flash, (messages) => messages[0]);
  const { top } = useSafeAreaInsets();
  return (
    // A log, since a screen reader would read a status as a whole whenever a message joins another.
    <View role="log" style={[host.place, { top: top + space.small }]}>
      {uppermost && message ? <Message key={message.id} message={message} /> : null}
    </View>
  );
}

function Message({ message }: { message: FlashMessage }) {
  const styles = useThemedStyles(makeStyles);
  const { height } = useWindowDimensions();
  const large = useLargeText();
  const still = useReducedMotion();
  useAnnouncement([message.message, message.description].filter(Boolean).join('. '));
  return (
    <MotionView
      motion={still ? null : come}
      style={[styles.message, { backgroundColor: COLORS.get(message.type) ?? legacyColors.blue }]}
    >
      {large ? null : (
        <AppIcon name={ICONS.get(message.type) ?? 'info'} size={24} color={legacyColors.white} />
      )}
      <ScrollView style={[styles.texts, { maxHeight: height / 2 - 60 }]}>
        <AppText style={styles.title}>{message.message}</AppText>
        {message.description ? (
          <AppText style={styles.description}>{message.description}</AppText>
        ) : null}
      </ScrollView>
      <AppIconButton
        name="close"
        size={20}
        color={legacyColors.white}
        accessibilityLabel={i18n.t('public.close')}
        onPress={() => flash.dismiss(message.id)}
        style={styles.close}
      />
    </MotionView>
  );
}

const host = StyleSheet.create({
  place: {
    position: 'absolute',
    left: space.medium,
    right: space.medium,
    zIndex: 10,
    alignItems: 'center',
    gap: space.small,
    pointerEvents: 'box-none',
  },
});

const makeStyles = () =>
  StyleSheet.create({
    message: {
      ...elevation.raised,
      width: '100%',
      maxWidth: 480,
      minHeight: 52,
      paddingHorizontal: space.medium,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
    },
    // Its cross, not the room around it, stands on the margin.
    close: marginEnd(-space.small),
    texts: { flexShrink: 1, flexGrow: 1, marginVertical: space.medium },
    title: { color: legacyColors.white, fontFamily: font.bold },
    description: { color: legacyColors.white, fontSize: textSize.small },
  });
