import { StyleSheet, View } from 'react-native';
import type { PlainRecord } from '../../../core/model/types';
import { colorOf, normalizeRgbData } from '../../../devices/types/rgbStrip/rgbState';
import { localizeDigits, percentSign } from '../../../i18n/digits';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { space } from '../../../theme/measures';
import { useActiveTheme } from '../../../theme/ThemeProvider';
import { ColorPicker } from '../../../ui/color/ColorPicker';
import { rgbText } from '../../../ui/color/hsv';
import { AppText } from '../../../ui/text/AppText';

interface Props {
  data: PlainRecord;
  /** The light is turned off: its colour matters only later. */
  isOff: boolean;
  onChange: (data: PlainRecord) => void;
}

/** One colour, and how bright it is. */
export function ColorAnswer({ data, isOff, onChange }: Props) {
  const { theme } = useActiveTheme();
  const color = colorOf(normalizeRgbData(data));
  if (!color) return null;
  const swatch = { backgroundColor: rgbText(color), borderColor: theme.border };
  return (
    <View style={isOff && styles.off}>
      <View style={[styles.preview, { flexDirection: row() }]}>
        <View aria-hidden style={[styles.swatch, swatch]} />
        <AppText>{localizeDigits(color.opacity) + percentSign()}</AppText>
      </View>
      <ColorPicker
        color={color}
        opacityLabel={i18n.t('home.rgbBrightness')}
        disabled={false}
        onComplete={({ opacity, ...rgb }) => onChange({ ...rgb, brightness: opacity })}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  off: { opacity: 0.5 },
  preview: { alignItems: 'center', gap: space.medium, marginBottom: space.medium },
  swatch: { width: 36, height: 36, borderRadius: 18, borderWidth: 1 },
});
