import { StyleSheet } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { radius } from '../../theme/measures';
import { AppPressable, type AppPressableProps } from '../../ui/buttons/AppPressable';

/**
 * What is pressed when a card is pressed. It lies behind the card's controls and never around them,
 * so that no press on a control, not even on one that is disabled, opens the card.
 */
export function DeviceCardSurface(props: Omit<AppPressableProps, 'children' | 'style'>) {
  return (
    <AppPressable
      accessibilityHint={i18n.t('home.openDeviceDetails')}
      {...props}
      insetFocus
      style={styles.surface}
    />
  );
}

const styles = StyleSheet.create({
  surface: { ...StyleSheet.absoluteFill, borderRadius: radius.large },
});
