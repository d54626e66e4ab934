import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { DeviceCard } from '../../devices/card/DeviceCard';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppImage } from '../../ui/text/AppImage';
import { AppText } from '../../ui/text/AppText';
import { useShownHome } from '../useShownHome';
import { floorPlanDevices, floorPlanDimensions } from './floorPlan';
import { Legible, ZoomView, type ZoomViewHandle } from './ZoomView';

const INITIAL_ZOOM = 0.5;

/** The home seen from above, with its devices where they stand. */
export function HomeFloorPlan() {
  const styles = useThemedStyles(makeStyles);
  const plan = useRef<ZoomViewHandle>(null);
  const picture = useShownHome((home) => home?.floor_plan_pic);
  const devices = useShownHome((home) => floorPlanDevices(home?.zones ?? []));
  const { width, height } = useShownHome((home) => floorPlanDimensions(home?.floor_plan_scale));
  async function reset(): Promise<void> {
    await plan.current?.zoomTo(INITIAL_ZOOM);
    await plan.current?.moveTo(0, 0);
  }
  return (
    <View style={styles.view}>
      <ZoomView
        ref={plan}
        minZoom={0.02}
        maxZoom={100}
        initialZoom={INITIAL_ZOOM}
        content={{ width, height }}
        covered={useTabBarSpace()}
      >
        {/* Without a network the picture may be missing: the devices still stand on something. */}
        <View style={styles.plan} />
        <AppImage source={{ uri: picture }} contentFit="fill" style={StyleSheet.absoluteFill} />
        {devices.map(({ pk, left, top }) => (
          <View key={pk} style={{ position: 'absolute', left, top }}>
            <Legible>
              <DeviceCard float pk={pk} />
            </Legible>
          </View>
        ))}
      </ZoomView>
      <ResetButton onPress={() => void reset()} />
    </View>
  );
}

function ResetButton({ onPress }: { onPress: () => void }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = i18n.t('home.resetView');
  return (
    <AppPressable accessibilityLabel={label} onPress={onPress} style={styles.reset}>
      <AppIcon name="filter-center-focus" size={18} color={theme.textPrimary} />
      <AppText numberOfLines={1} style={styles.label}>
        {label}
      </AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    view: { flex: 1, width: '100%' },
    plan: { ...StyleSheet.absoluteFill, backgroundColor: theme.surface },
    reset: {
      position: 'absolute',
      top: 12,
      right: 12,
      minHeight: touchSize,
      paddingHorizontal: 12,
      paddingVertical: 6,
      borderRadius: touchSize / 2,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      backgroundColor: theme.surface,
      boxShadow: '0 1px 3px rgba(0,0,0,0.15)',
    },
    label: { fontSize: textSize.small },
  });
