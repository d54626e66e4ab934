import { StyleSheet, View } from 'react-native';
import type { PlainRecord } from '../../../core/model/types';
import { colorOf, normalizeRgbData } from '../../../devices/types/rgbStrip/rgbState';
import { localizeDigits, percentSign } from '../../../i18n/digits';
import { row } from '../../../i18n/direction';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { joinParts } from '../../../i18n/joinParts';
import { space } from '../../../theme/measures';
import { useActiveTheme } from '../../../theme/ThemeProvider';
import { ColorPicker } from '../../../ui/color/ColorPicker';
import { rgbText } from '../../../ui/color/hsv';
import { Faded } from '../../../ui/surface/Faded';
import { AppText } from '../../../ui/text/AppText';

interface Props {
  data: PlainRecord;
  onChange: (data: PlainRecord) => void;
}

/** One colour, and how bright it is. What is not stored of them is not shown. */
export function ColorAnswer({ data, onChange }: Props) {
  const { theme } = useActiveTheme();
  const state = normalizeRgbData(data);
  const color = colorOf({ ...state, brightness: 100 });
  const { red = 255, green = 255, blue = 255 } = color ?? {};
  const { brightness } = state;
  const opacity = brightness ?? 100;
  return (
    <>
      <View style={[styles.preview, { flexDirection: row() }]}>
        {color ? (
          <View
            aria-hidden
            style={[styles.swatch, { backgroundColor: rgbText(color), borderColor: theme.border }]}
          />
        ) : null}
        <AppText>
          {joinParts(
            !color && missing('home.rgbColor'),
            brightness === null
              ? missing('home.rgbBrightness')
              : localizeDigits(brightness) + percentSign(),
          )}
        </AppText>
      </View>
      <Faded when={!color}>
        <ColorPicker
          color={{ red, green, blue, opacity }}
          isUnchosen={!color}
          opacityLabel={i18n.t('home.rgbBrightness')}
          disabled={false}
          onComplete={(choice) =>
            // The other part may still be unknown, and stays so.
            onChange({
              ...data,
              ...('opacity' in choice ? { brightness: choice.opacity } : choice),
            })
          }
        />
      </Faded>
    </>
  );
}

const missing = (part: PlainTextKey) => `${i18n.t(part)}: ${i18n.t('sceneBuilder.notChosen')}`;

const styles = StyleSheet.create({
  preview: { alignItems: 'center', gap: space.medium, marginBottom: space.medium },
  swatch: { width: 36, height: 36, borderRadius: 18, borderWidth: 1 },
});
