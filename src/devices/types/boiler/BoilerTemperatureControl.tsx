import { StyleSheet, View } from 'react-native';
import { ltrLayout } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { font, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import type { IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import type { DeviceChannel } from '../../commands/deviceChannel';
import { DeviceSlider } from '../../tiles/DeviceSlider';
import { degrees, readNumber } from '../../tiles/deviceMetric';
import { TargetPanel } from '../../tiles/TargetPanel';
import { useSliderValue } from '../../tiles/useSliderValue';
import { BOILER_TARGETS, boilerTargetPatch, type BoilerTarget } from './boilerState';

interface Props {
  channel: DeviceChannel;
  /** What it sets. */
  type: BoilerTarget;
  title: string;
  icon: IconName;
  temperature: number | null;
}

/** Sets how warm the boiler keeps one circuit: by a degree, or along its range. */
export function BoilerTemperatureControl({ channel, type, title, icon, temperature }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { key, min, max } = BOILER_TARGETS[type];
  const state = channel.freeStateOf((patch) => key in patch);
  const target = readNumber(channel.wanted[key]);
  const wanted = target ?? min;
  const ask = (value: number) => channel.send(boilerTargetPatch(type, value));
  const slider = useSliderValue({ wanted, onRelease: ask });
  return (
    <TargetPanel
      device="boiler"
      name={title}
      {...{ icon, temperature, target, state }}
      onStep={(direction) => ask(wanted + direction)}
    >
      <DeviceSlider
        slider={slider}
        label={`${title}, ${i18n.t('home.boilerTarget')}`}
        valueText={degrees(slider.value, 0)}
        minimum={min}
        maximum={max}
        disabled={state.disabled}
        failed={state.error !== false}
      >
        <View aria-hidden style={styles.scale}>
          <AppText style={styles.end}>{degrees(min, 0)}</AppText>
          <AppText style={styles.draft}>{degrees(slider.value, 0)}</AppText>
          <AppText style={styles.end}>{degrees(max, 0)}</AppText>
        </View>
      </DeviceSlider>
    </TargetPanel>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    scale: { ...ltrLayout, flexDirection: 'row', justifyContent: 'space-between' },
    end: { fontSize: textSize.small, color: theme.textSecondary },
    draft: { fontFamily: font.bold, fontSize: textSize.note, color: theme.accent },
  });
