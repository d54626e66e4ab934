import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { i18n } from '../../../i18n/i18n';
import { radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import type { PickedColor } from '../../../ui/color/ColorPicker';
import { colorNameKey } from '../../../ui/color/colorNames';
import { rgbText } from '../../../ui/color/hsv';
import { AppText } from '../../../ui/text/AppText';
import { type CommandFailure, failureMessageKey } from '../../tiles/channelTileState';

interface Props {
  /** Null while the strip has not told all of it. */
  color: PickedColor | null;
  pending: boolean;
  error?: CommandFailure;
  disabled?: boolean;
  compact?: boolean;
  /** Asks once more for the colour that failed. */
  onRetry: () => void;
}

/** The light as it is now. */
export function ColorPreviewTile({
  color,
  pending,
  error = false,
  disabled = false,
  compact = false,
  onRetry,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const name = color ? i18n.t(colorNameKey(color)) : '—';
  const light = color && { backgroundColor: rgbText(color), opacity: color.opacity / 100 };
  const spoken = `${i18n.t('home.rgbCurrentColor')}: ${name}`;
  const style = [styles.tile, compact ? styles.compact : styles.regular, error && styles.failed];
  // The card has no room for words.
  const failure = compact ? null : failureMessageKey(error);
  const content = (
    <>
      <View style={[styles.swatch, compact && styles.smallSwatch]}>
        <View style={[StyleSheet.absoluteFill, light]} />
        {pending ? <ActivityIndicator size={compact ? 16 : 22} color={theme.accent} /> : null}
      </View>
      <AppText
        aria-hidden
        numberOfLines={compact ? 1 : 2}
        style={[styles.label, compact && styles.small]}
      >
        {i18n.t(failure ?? 'home.rgbColor')}
      </AppText>
    </>
  );
  return failure ? (
    <AppPressable
      accessibilityLabel={`${spoken}, ${i18n.t(failure)}`}
      disabled={disabled}
      onPress={onRetry}
      style={style}
    >
      {content}
    </AppPressable>
  ) : (
    <View
      accessible
      role="group"
      aria-label={spoken}
      aria-busy={pending}
      style={[style, styles.still]}
    >
      {content}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    tile: {
      flexGrow: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1.5,
      borderColor: 'transparent',
      borderRadius: radius.medium,
    },
    still: { pointerEvents: 'none' },
    regular: { minHeight: 76, padding: space.small, gap: 6, backgroundColor: theme.background },
    compact: { minHeight: 48, padding: space.hair, gap: space.hair },
    failed: { borderColor: theme.danger },
    swatch: {
      width: 64,
      height: 32,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: 16,
      overflow: 'hidden',
    },
    smallSwatch: { width: 44, height: 20 },
    label: { fontSize: textSize.note, textAlign: 'center' },
    small: { fontSize: textSize.tiny, lineHeight: 17 },
  });
