import { StyleSheet, View } from 'react-native';
import type { Channel } from '../../core/model/types';
import { alignStart, row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import type { IconFamily, IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { channelDisplayName } from './channelDisplayName';
import { channelTileState, type ChannelTileInput, failureMessageKey } from './channelTileState';
import { DeviceTileSurface } from './DeviceTileSurface';
import { TileIcon } from './TileIcon';

export interface DeviceChannelTileProps extends ChannelTileInput {
  channel: Channel;
  /** Gets the value to send. */
  onPress?: (value: 0 | 1) => void;
  /** The icon while the output is off. */
  icon?: IconName;
  /** The icon while the output is on. */
  activeIcon?: IconName;
  iconType?: IconFamily;
  compact?: boolean;
  /** The smallest form, without the state in words. */
  minimal?: boolean;
}

const DENSITIES = {
  regular: { icon: 23, box: 34 },
  compact: { icon: 20, box: 28 },
  minimal: { icon: 20, box: 24 },
};

/** The switch of one output, or the trigger of one that only gives a pulse. */
export function DeviceChannelTile({
  onPress,
  icon = 'lightbulb-outline',
  activeIcon = 'lightbulb-on',
  iconType = 'MaterialCommunityIcons',
  compact = false,
  minimal = false,
  ...input
}: DeviceChannelTileProps) {
  const styles = useThemedStyles(makeStyles);
  const { channel, pending = false, disabled = false, momentary = false } = input;
  const { on, known, canPress, next, stateKey, hintKey } = channelTileState(input);
  const failure = failureMessageKey(input.error ?? false);
  const failed = failure !== null;
  const density = minimal ? 'minimal' : compact ? 'compact' : 'regular';
  const { icon: size, box } = DENSITIES[density];
  const name = channelDisplayName(channel);
  const large = useLargeText();
  return (
    <DeviceTileSurface
      role={momentary ? 'button' : 'switch'}
      accessibilityLabel={failure ? `${name}, ${i18n.t(failure)}` : name}
      accessibilityHint={hintKey ? i18n.t(hintKey) : undefined}
      accessibilityState={{ checked: momentary || !known ? undefined : on }}
      disabled={!canPress}
      busy={pending}
      onPress={() => onPress?.(next)}
      active={on}
      failed={failed}
      faded={disabled || !known}
      style={[styles.tile, styles[density], large && !minimal && styles.wide]}
    >
      <TileIcon
        icon={on ? activeIcon : icon}
        iconType={iconType}
        active={on}
        pending={pending}
        failed={failed}
        size={size}
        box={box}
      />
      <View style={density === 'compact' ? styles.textsBeside : styles.textsBelow}>
        <AppText
          numberOfLines={large ? undefined : 2}
          style={[styles.name, minimal && styles.small, on && styles.lit]}
        >
          {name}
        </AppText>
        {minimal ? null : (
          <AppText style={[styles.state, failed && styles.failed, on && styles.lit]}>
            {i18n.t(stateKey)}
          </AppText>
        )}
      </View>
    </DeviceTileSurface>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    tile: { alignItems: 'center', justifyContent: 'center' },
    regular: {
      minHeight: 76,
      padding: space.small,
      gap: space.tiny,
      alignItems: alignStart(),
    },
    compact: { minHeight: 64, padding: space.small, gap: space.small, flexDirection: row() },
    minimal: { minHeight: 48, padding: space.hair },
    // Leaves the room to the words.
    wide: { paddingHorizontal: space.tiny },
    textsBelow: { width: '100%' },
    textsBeside: { flex: 1 },
    name: { fontFamily: font.bold, fontSize: textSize.note, textAlign: textStart() },
    small: {
      fontFamily: font.regular,
      fontSize: textSize.tiny,
      lineHeight: 17,
      textAlign: 'center',
    },
    state: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    failed: { color: theme.dangerText },
    lit: { color: theme.onAccent },
  });
