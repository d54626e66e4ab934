import { useEffect, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { elevation, font, radius, space, textSize } from '../../theme/measures';
import { legacyColors } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../accessibility/useAnnouncement';
import { useReducedMotion } from '../accessibility/useReducedMotion';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { flash, type FlashMessage } from './flash';

// Dialogs cover the screen, so each has a host of its own. Only the uppermost one shows.
const hosts = createStore<readonly string[]>([]);

const COLORS = new Map<string, string>(Object.entries(legacyColors));
const ICONS = new Map<string, IconName>([
  ['success', 'check-circle'],
  ['warning', 'warning'],
  ['danger', 'error'],
]);

const hidden = { opacity: 0, transform: [{ translateY: -12 }] };
const shown = { opacity: 1, transform: [{ translateY: 0 }] };
const comeAndGo = { '0%': hidden, '10%': shown, '90%': shown, '100%': hidden };

export function FlashHost() {
  const id = useId();
  useEffect(() => {
    hosts.publish([...hosts.getSnapshot(), id]);
    return () => hosts.publish(hosts.getSnapshot().filter((host) => host !== id));
  }, [id]);
  const uppermost = useStore(hosts, (all) => all.at(-1) === id);
  const message = useStore(flash);
  const { top } = useSafeAreaInsets();
  return (
    <View role="status" style={[host.place, { top: top + space.small }]}>
      {message && uppermost ? <Message key={message.id} message={message} /> : null}
    </View>
  );
}

function Message({ message }: { message: FlashMessage }) {
  const styles = useThemedStyles(makeStyles);
  const still = useReducedMotion();
  useAnnouncement([message.message, message.description].filter(Boolean).join('. '));
  return (
    <Animated.View
      style={[
        styles.message,
        { backgroundColor: COLORS.get(message.type) ?? legacyColors.blue },
        !still && {
          animationName: comeAndGo,
          animationDuration: message.duration,
          animationFillMode: 'forwards',
        },
      ]}
    >
      <AppIcon name={ICONS.get(message.type) ?? 'info'} size={24} color={legacyColors.white} />
      <View style={styles.texts}>
        <AppText style={styles.title}>{message.message}</AppText>
        {message.description ? (
          <AppText style={styles.description}>{message.description}</AppText>
        ) : null}
      </View>
    </Animated.View>
  );
}

const host = StyleSheet.create({
  place: {
    position: 'absolute',
    left: space.medium,
    right: space.medium,
    zIndex: 10,
    alignItems: 'center',
    pointerEvents: 'none',
  },
});

const makeStyles = () =>
  StyleSheet.create({
    message: {
      ...elevation.raised,
      width: '100%',
      maxWidth: 480,
      minHeight: 52,
      paddingVertical: space.medium,
      paddingHorizontal: space.large,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    texts: { flex: 1 },
    title: { color: legacyColors.white, fontFamily: font.bold },
    description: { color: legacyColors.white, fontSize: textSize.small },
  });
