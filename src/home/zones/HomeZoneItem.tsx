import { StyleSheet, View } from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { countText } from '../../i18n/countText';
import { localizeNumber } from '../../i18n/digits';
import { paddingEnd, row, select } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { elevation, font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { useShownHome, zoneOf } from '../useShownHome';
import { ZoneFigures } from './ZoneFigures';
import { ZoneMoveButton, zoneMoveActions, type ZoneMoves } from './ZoneMoveButton';
import { type ZoneSummary, zoneSummaryOf } from './zoneSummary';

interface Props extends ZoneMoves {
  pk: ResourceId;
  /** Opens the room. */
  onPress?: () => void;
  /** A new order is being saved. */
  reorderBusy?: boolean;
  dragging?: boolean;
}

/** A room at a glance. */
export function HomeZoneItem({
  pk,
  onPress,
  onMoveUp,
  onMoveDown,
  reorderBusy = false,
  dragging = false,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const name = useShownHome((home) => zoneOf(home, pk)?.name ?? '');
  const summary = useShownHome((home) => {
    const zone = zoneOf(home, pk);
    return zone ? zoneSummaryOf(zone) : null;
  });
  if (!summary) return null;
  return (
    <View {...groupProps('listitem', name)} style={[styles.card, dragging && styles.dragging]}>
      {onPress ? (
        <AppPressable
          {...zoneMoveActions({ onMoveUp, onMoveDown })}
          accessibilityLabel={describe(name, summary)}
          accessibilityHint={i18n.t('home.zoneOpenHint')}
          busy={dragging || reorderBusy}
          onPress={onPress}
          pressedStyle={styles.pressed}
          style={styles.surface}
        />
      ) : null}
      <View aria-hidden={Boolean(onPress)} style={styles.content}>
        <View style={styles.top}>
          {large ? null : <ZoneIcon />}
          <View style={styles.texts}>
            <AppText style={styles.name}>{name}</AppText>
            <ZoneDevices summary={summary} />
          </View>
        </View>
        <ZoneFigures summary={summary} />
      </View>
      <ZoneMoveButton
        name={name}
        onMoveUp={onMoveUp}
        onMoveDown={onMoveDown}
        busy={reorderBusy}
        dragging={dragging}
      />
    </View>
  );
}

/** All that the card shows, in one sentence. */
function describe(zone: string, summary: ZoneSummary): string {
  const { deviceCount, onlineCount, lightsOn, lightsTotal, temperature, power } = summary;
  const devices = i18n.t('home.zoneAccessibilityLabel', {
    zone,
    devices: countText('home.deviceCount', deviceCount),
    online: localizeNumber(onlineCount, 0),
    total: localizeNumber(deviceCount, 0),
  });
  const lights = i18n.t('home.zoneLightsOn', {
    on: localizeNumber(lightsOn, 0),
    total: localizeNumber(lightsTotal, 0),
  });
  return [
    devices,
    lightsTotal > 0 && lights,
    temperature !== null && `${i18n.t('home.temperature')} ${localizeNumber(temperature)} °C`,
    power !== null && `${i18n.t('home.power')} ${localizeNumber(power)} W`,
  ]
    .filter(Boolean)
    .join(select('، ', ', '));
}

function ZoneIcon() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.tile}>
      <AppIcon type="MaterialCommunityIcons" name="texture-box" size={22} color={theme.accent} />
    </View>
  );
}

function ZoneDevices({ summary }: { summary: ZoneSummary }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { deviceCount, onlineCount, offlineCount } = summary;
  const online = `${localizeNumber(onlineCount, 0)}/${localizeNumber(deviceCount, 0)}`;
  return (
    <View style={styles.devices}>
      <View style={styles.line}>
        <AppIcon
          type="MaterialCommunityIcons"
          name="devices"
          size={14}
          color={theme.textSecondary}
        />
        <AppText style={styles.note}>{countText('home.deviceCount', deviceCount)}</AppText>
      </View>
      <View style={styles.line}>
        <Dot color={onlineCount > 0 ? theme.success : theme.offline} />
        <AppText style={styles.note}>
          {online} {i18n.t('home.online')}
        </AppText>
      </View>
      {offlineCount > 0 ? (
        <View style={styles.line}>
          <Dot color={theme.danger} />
          <AppText style={[styles.note, { color: theme.dangerText }]}>
            {i18n.t('home.offlineCount', { count: localizeNumber(offlineCount, 0) })}
          </AppText>
        </View>
      ) : null}
    </View>
  );
}

function Dot({ color }: { color: string }) {
  const styles = useThemedStyles(makeStyles);
  return <View style={[styles.dot, { backgroundColor: color }]} />;
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: { ...elevation.card, borderRadius: radius.large, backgroundColor: theme.surface },
    dragging: { ...elevation.raised, backgroundColor: withAlpha(theme.surfaceElevated, 0xf0) },
    surface: { ...StyleSheet.absoluteFill, borderRadius: radius.large },
    pressed: { backgroundColor: theme.divider },
    content: { padding: space.large, pointerEvents: 'none' },
    top: { flexDirection: row(), gap: space.medium },
    tile: {
      width: 40,
      height: 40,
      borderRadius: radius.medium,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: withAlpha(theme.accent, 0x14),
    },
    texts: { flex: 1, gap: space.hair },
    name: {
      // Beside it stands the button that moves the room.
      ...paddingEnd(touchSize - space.medium),
      fontSize: textSize.title,
      lineHeight: 26,
      fontFamily: font.bold,
    },
    devices: { flexDirection: row(), flexWrap: 'wrap', columnGap: space.medium },
    line: { flexDirection: row(), alignItems: 'center', gap: space.tiny },
    note: { fontSize: textSize.small, lineHeight: 20, color: theme.textSecondary },
    dot: { width: 7, height: 7, borderRadius: 4 },
  });
