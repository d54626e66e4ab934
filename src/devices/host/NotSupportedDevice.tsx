import { StyleSheet, View } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../../ui/text/AppText';
import { FloorPlanDevice } from '../card/FloorPlanDevice';
import type { DeviceWidgetProps } from './deviceWidgetProps';

/** Stands for a device that this version of the app does not know. */
export function NotSupportedDevice(props: DeviceWidgetProps) {
  const styles = useThemedStyles(makeStyles);
  if (props.float) return <FloorPlanDevice {...props} />;
  return (
    <View style={styles.card}>
      <AppText style={styles.name}>{props.reg.name}</AppText>
      <AppText style={styles.note}>{i18n.t('products.notSupported')}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      minHeight: 96,
      padding: space.large,
      gap: space.tiny,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
      backgroundColor: theme.surface,
    },
    name: { fontFamily: font.bold, textAlign: 'center' },
    note: { fontSize: textSize.small, color: theme.textSecondary, textAlign: 'center' },
  });
