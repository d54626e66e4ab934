import { StyleSheet, View } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import type { IconFamily, IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { failureMessageKey, type CommandFailure } from './channelTileState';
import { DeviceTileSurface } from './DeviceTileSurface';
import { TileIcon } from './TileIcon';

interface Props {
  label: string;
  /** A second line, for which only the large form has room. */
  description?: string;
  /** Read out where the label alone says too little. It holds the label: voice control goes by that. */
  accessibilityLabel?: string;
  icon?: IconName;
  iconType?: IconFamily;
  /** The device already does this. */
  active?: boolean;
  pending?: boolean;
  error?: CommandFailure;
  disabled?: boolean;
  /** Takes a press also while its last one is under way: a stop, or a round of settings. */
  goesOn?: boolean;
  compact?: boolean;
  onPress?: () => void;
}

/** One command of a device that has several: a speed, a direction, a key. */
export function DeviceCommandTile({
  label,
  description,
  accessibilityLabel = label,
  icon,
  iconType = 'MaterialCommunityIcons',
  active = false,
  pending = false,
  error = false,
  disabled = false,
  goesOn = false,
  compact = false,
  onPress,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const failed = Boolean(error);
  const large = useLargeText();
  const news = pending ? 'home.commandPending' : failureMessageKey(error);
  const shown = compact ? undefined : description;
  const spoken = [accessibilityLabel, shown, news && i18n.t(news)].filter(Boolean).join(', ');
  return (
    <DeviceTileSurface
      accessibilityLabel={spoken}
      accessibilityState={{ selected: active }}
      disabled={disabled}
      busy={pending && !goesOn}
      onPress={() => onPress?.()}
      active={active}
      failed={failed}
      faded={disabled}
      style={[styles.tile, compact ? styles.compact : styles.regular]}
    >
      <TileIcon
        icon={icon}
        iconType={iconType}
        active={active}
        pending={pending}
        failed={failed}
        size={compact ? 20 : 24}
        box={compact ? 24 : 36}
      />
      <View style={styles.texts}>
        <AppText
          numberOfLines={large ? undefined : 2}
          style={[styles.label, compact && styles.small, active && styles.lit]}
        >
          {/* A browser would join the two lines to one word. */}
          {shown ? `${label} ` : label}
        </AppText>
        {shown ? (
          <AppText
            numberOfLines={large ? undefined : 2}
            style={[styles.description, active && styles.lit]}
          >
            {shown}
          </AppText>
        ) : null}
      </View>
    </DeviceTileSurface>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    tile: { alignItems: 'center', justifyContent: 'center' },
    // Narrow margins: on a small phone four keys stand side by side, and no word may break.
    regular: {
      minHeight: 76,
      paddingVertical: space.small,
      paddingHorizontal: space.tiny,
      gap: space.tiny,
    },
    compact: { minHeight: 48, padding: space.hair },
    // Without a limit long words would reach over the tiles beside this one.
    texts: { maxWidth: '100%' },
    label: { fontFamily: font.bold, fontSize: textSize.note, textAlign: 'center' },
    small: { fontFamily: font.regular, fontSize: textSize.tiny, lineHeight: 17 },
    lit: { color: theme.onAccent },
    description: { fontSize: textSize.small, color: theme.textSecondary, textAlign: 'center' },
  });
