import { StyleSheet, View } from 'react-native';
import { isRTL, row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import type { ResourceId } from '../../core/model/types';
import { radius, space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useSurroundingDevice } from '../host/DeviceContext';
import { FirmwareBanner, type FirmwareBannerProps } from './FirmwareBanner';
import { FIRMWARE_STATUS_LOOKS, isUpdating } from './firmwareUpdatePresentation';
import { useFirmware } from './useFirmware';

interface Props extends Omit<FirmwareBannerProps, 'pk'> {
  /** A line in a card, a mark on the floor plan, or a banner with the way to the update. */
  variant?: 'card' | 'floor' | 'modal';
}

/** Says, wherever a device is shown, that it must be updated before it can be controlled. */
export function DeviceFirmwareNotice({ variant = 'card', ...banner }: Props) {
  const pk = useSurroundingDevice();
  const isShown = useFirmware(
    pk,
    ({ required, error }) => required || (variant === 'modal' && error !== null),
  );
  if (pk === undefined || !isShown) return null;
  if (variant === 'modal') return <FirmwareBanner {...banner} pk={pk} />;
  return variant === 'floor' ? <FloorMark /> : <CardLine pk={pk} />;
}

function CardLine({ pk }: { pk: ResourceId }) {
  const status = useFirmware(pk, ({ update }) => update.status);
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.line}>
      <AppIcon name="warning" size={12} color={theme.warning} />
      <AppText numberOfLines={1} style={styles.lineText}>
        {i18n.t(
          isUpdating(status) ? FIRMWARE_STATUS_LOOKS[status].title : 'firmwarePolicy.required',
        )}
      </AppText>
    </View>
  );
}

function FloorMark() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View role="img" aria-label={i18n.t('firmwarePolicy.required')} style={styles.mark}>
      <AppIcon name="warning" size={14} color={theme.warning} />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    line: { flexDirection: row(), alignItems: 'center', gap: space.tiny },
    lineText: { flexShrink: 1, fontSize: 10, lineHeight: 16, textAlign: textStart() },
    mark: {
      position: 'absolute',
      bottom: space.tiny,
      ...(isRTL() ? { left: space.tiny } : { right: space.tiny }),
      padding: 1,
      borderRadius: radius.small,
      backgroundColor: theme.surface,
    },
  });
