import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PlainRecord } from '../../../core/model/types';
import { colorOf, normalizeRgbData } from '../../../devices/types/lightStrip/rgbState';
import { localizeDigits, percentSign } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { ColorPicker } from '../../../ui/color/ColorPicker';
import { rgbText } from '../../../ui/color/hsv';
import { AppText } from '../../../ui/text/AppText';
import { row } from '../../../i18n/direction';
import { space } from '../../../theme/measures';
import { useActiveTheme } from '../../../theme/ThemeProvider';
import type { SceneValue } from '../../model/scene';
import { SceneForm } from '../kit/SceneForm';
import { SceneSegmented } from '../kit/SceneSegmented';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ActionFormProps } from '../sceneForm';
import { lightOf } from './actionPlans';

/** Turns a strip of lights on in one colour, or off. */
export function LightStripActionEdit({ reg, initial, onSubmit }: ActionFormProps) {
  const { theme } = useActiveTheme();
  const [channel] = useSceneChannel(reg, initial);
  const [value, setValue] = useState<SceneValue>(initial?.value ?? 1);
  const [data, setData] = useState<PlainRecord>(() => lightOf(initial));
  const color = colorOf(normalizeRgbData(data));
  const brightness = localizeDigits(color?.opacity ?? '—');
  return (
    <SceneForm
      instructions={i18n.t('actionGuide.rgbInstructions')}
      summary={
        value === 0
          ? i18n.t('actionGuide.rgbSummaryOff')
          : i18n.t('actionGuide.rgbSummaryOn', { brightness })
      }
      onAccept={channel && (() => onSubmit({ channel, value, data }))}
    >
      <SceneSegmented
        value={value}
        onChange={setValue}
        options={[
          { value: 1, label: i18n.t('triggerGuide.opt.on') },
          { value: 0, label: i18n.t('triggerGuide.opt.off') },
        ]}
      />
      {color ? (
        <View style={value === 0 && styles.off}>
          <View style={[styles.preview, { flexDirection: row() }]}>
            <View
              aria-hidden
              style={[
                styles.swatch,
                { backgroundColor: rgbText(color), borderColor: theme.border },
              ]}
            />
            <AppText>{brightness + percentSign()}</AppText>
          </View>
          <ColorPicker
            color={color}
            opacityLabel={i18n.t('home.rgbBrightness')}
            disabled={false}
            onComplete={({ opacity, ...rgb }) => setData({ ...rgb, brightness: opacity })}
          />
        </View>
      ) : null}
    </SceneForm>
  );
}

const styles = StyleSheet.create({
  off: { opacity: 0.5 },
  preview: { alignItems: 'center', gap: space.medium, marginBottom: space.medium },
  swatch: { width: 36, height: 36, borderRadius: 18, borderWidth: 1 },
});
