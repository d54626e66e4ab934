import { useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useDevice, useDeviceAccess } from '../../core/family/useLiveHome';
import type { ResourceId } from '../../core/model/types';
import { routes } from '../../core/routes';
import { marginStart, row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { firmwarePolicy } from './firmwarePolicy';
import { FIRMWARE_STATUS_LOOKS, isUpdating } from './firmwareUpdatePresentation';
import { useCanUpdateFirmware, useFirmware } from './useFirmware';

export interface FirmwareBannerProps {
  pk: ResourceId;
  /** Gets the function that opens the update's screen, to call it once a dialog has closed. */
  onOpenUpdate?: (open: () => void) => void;
  /** False leaves out the update and its hints. */
  showAction?: boolean;
}

interface Look {
  icon: IconName;
  title: PlainTextKey;
  body: PlainTextKey;
}
const REQUIRED: Look = {
  icon: 'system-update',
  title: 'firmwarePolicy.required',
  body: 'firmwarePolicy.explanation',
};
const NOT_CHECKED: Look = {
  icon: 'sync-problem',
  title: 'firmwarePolicy.checkTitle',
  body: 'firmwarePolicy.checkFailed',
};

export function FirmwareBanner({
  pk,
  onOpenUpdate = (open) => open(),
  showAction = true,
}: FirmwareBannerProps) {
  const navigation = useNavigation();
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const isRequired = useFirmware(pk, ({ required }) => required);
  const hasFailed = useFirmware(pk, ({ error }) => error !== null);
  const isChecking = useFirmware(pk, ({ checking }) => checking);
  const { canUse: mayUse } = useDeviceAccess(pk);
  const canUpdate = useCanUpdateFirmware(pk);
  const isOnline = !!useDevice(pk)?.device.is_online;
  const status = useFirmware(pk, ({ update }) => update.status);
  const running = isUpdating(status) ? FIRMWARE_STATUS_LOOKS[status] : null;
  const { icon, title, body } = isRequired ? { ...REQUIRED, ...running } : NOT_CHECKED;
  const offersUpdate = isRequired && showAction && !running;

  function openUpdate(): void {
    const owner = firmwarePolicy.capture();
    onOpenUpdate(() => {
      if (firmwarePolicy.owns(owner) && firmwarePolicy.canUpdate(pk)) {
        navigation.navigate(routes.REGISTRATION_UPDATE, { registrationPK: pk });
      }
    });
  }

  return (
    <View aria-live="polite" style={[styles.banner, isRequired && styles.required]}>
      <View style={styles.row}>
        <View style={styles.icon}>
          <AppIcon name={icon} size={20} color={theme.warning} />
        </View>
        <View style={styles.texts}>
          <AppText style={styles.title}>{i18n.t(title)}</AppText>
          <AppText style={styles.body}>{i18n.t(body)}</AppText>
          {offersUpdate && !mayUse ? (
            <AppText style={styles.body}>{i18n.t('firmwarePolicy.askAdmin')}</AppText>
          ) : null}
          {offersUpdate && mayUse && !isOnline ? (
            <AppText style={styles.body}>{i18n.t('home.deviceOfflineHint')}</AppText>
          ) : null}
        </View>
      </View>
      {hasFailed || (offersUpdate && mayUse) ? (
        <View style={styles.buttons}>
          {hasFailed ? (
            <AppButton
              title={i18n.t('public.tryAgain')}
              loading={isChecking}
              textSize={textSize.note}
              style={styles.button}
              onPress={() => void firmwarePolicy.refresh(pk)}
            />
          ) : null}
          {offersUpdate && mayUse ? (
            <AppButton
              title={i18n.t('firmwarePolicy.update')}
              disabled={!canUpdate}
              textSize={textSize.note}
              style={styles.button}
              onPress={openUpdate}
            />
          ) : null}
        </View>
      ) : null}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    banner: {
      width: '100%',
      padding: space.medium,
      gap: space.medium,
      borderRadius: radius.medium,
      borderWidth: 1,
      borderColor: theme.border,
      backgroundColor: theme.background,
    },
    required: {
      borderColor: withAlpha(theme.warning, 0x55),
      backgroundColor: withAlpha(theme.warning, 0x12),
    },
    row: { flexDirection: row(), alignItems: 'flex-start' },
    icon: {
      padding: space.small,
      borderRadius: radius.small,
      backgroundColor: withAlpha(theme.warning, 0x1f),
    },
    texts: { flex: 1, gap: space.hair, ...marginStart(space.medium) },
    title: { fontFamily: font.bold, fontSize: textSize.note },
    body: { fontSize: textSize.small, lineHeight: 19, color: theme.textSecondary },
    buttons: { flexDirection: row(), flexWrap: 'wrap', gap: space.small },
    button: { flexGrow: 1, width: 'auto', minWidth: 120, marginVertical: 0 },
  });
