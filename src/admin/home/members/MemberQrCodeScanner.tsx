import { useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ResourceId } from '../../../core/model/types';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { isAppActive, subscribe } from '../../../platform/appState';
import { QrCamera } from '../../../platform/qrCodes';
import { openAppSettings } from '../../../platform/systemSettings';
import { withAlpha } from '../../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../../theme/measures';
import { legacyColors } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { useAnnouncement } from '../../../ui/accessibility/useAnnouncement';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { AppQRScanner } from '../../../ui/surface/AppQRScanner';
import { AppIcon, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { useNewMember } from './useNewMember';

interface Props {
  closeModal: () => void;
  familyPK: ResourceId;
}

/** Adds a person to the home by the QR code of their account. */
export function MemberQrCodeScanner({ closeModal, familyPK }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { top, bottom } = useSafeAreaInsets();
  const [permission, , readPermission] = useCameraPermissions({ request: true });
  // Who comes back from the system's settings may have allowed the camera there.
  useEffect(
    () => subscribe((state) => void (isAppActive(state) && readPermission())),
    [readPermission],
  );
  const { isBusy, isReading, error, takeCode, takePicture } = useNewMember(familyPK, closeModal);
  useAnnouncement(error);

  if (!permission) {
    return (
      <View style={[styles.screen, styles.middle]}>
        <ActivityIndicator size="large" color={legacyColors.white} />
      </View>
    );
  }
  const { granted } = permission;
  return (
    <View style={styles.screen}>
      {granted ? (
        <QrCamera
          style={StyleSheet.absoluteFill}
          facing="back"
          barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
          onBarcodeScanned={isBusy ? undefined : ({ data }) => void takeCode(data)}
        />
      ) : null}
      <View style={[styles.bar, { paddingTop: top + space.small }]}>
        <AppText role="heading" aria-level={1} style={styles.title}>
          {i18n.t('home.member.qrCodeScanTitle')}
        </AppText>
        <AppPressable
          accessibilityLabel={i18n.t('public.cancel')}
          hitSlop={12}
          onPress={closeModal}
          style={styles.close}
        >
          <AppIcon name="close" size={24} color={legacyColors.white} />
        </AppPressable>
      </View>
      <View style={styles.middle}>
        {granted ? (
          <AppQRScanner />
        ) : (
          <>
            <AppIcon name="no-photography" size={56} color={legacyColors.white} />
            <AppText style={styles.refusal}>{i18n.t('home.member.qrCodeCameraDenied')}</AppText>
            <AppText style={styles.hint}>{i18n.t('home.member.qrCodeUploadHint')}</AppText>
          </>
        )}
      </View>
      <View style={[styles.footer, { paddingBottom: bottom + 20 }]}>
        {granted || error ? (
          <View style={styles.message}>
            <AppText
              role={error ? 'alert' : undefined}
              style={[styles.text, error ? { color: DANGER } : null]}
            >
              {error ?? i18n.t('home.member.qrCodeScanDescription')}
            </AppText>
          </View>
        ) : null}
        <Action
          icon="photo-library"
          label={i18n.t('home.member.qrCodeUpload')}
          color={granted ? undefined : theme.accent}
          textColor={granted ? undefined : theme.onAccent}
          disabled={isBusy}
          onPress={() => void takePicture()}
        />
        {!granted && openAppSettings ? (
          <Action
            icon="settings"
            label={i18n.t('home.member.qrCodeOpenSettings')}
            onPress={() => void openAppSettings?.().catch(() => undefined)}
          />
        ) : null}
        <Action label={i18n.t('public.cancel')} onPress={closeModal} />
      </View>
      {isReading ? (
        <View style={styles.veil}>
          <ActivityIndicator size="large" color={legacyColors.white} />
        </View>
      ) : null}
    </View>
  );
}

interface ActionProps {
  icon?: IconName;
  label: string;
  onPress: () => void;
  disabled?: boolean;
  color?: string;
  textColor?: string;
}

function Action({
  icon,
  label,
  onPress,
  disabled = false,
  color = GLASS,
  textColor = legacyColors.white,
}: ActionProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={label}
      busy={disabled}
      onPress={onPress}
      style={[styles.action, { backgroundColor: color }, disabled && styles.disabled]}
    >
      {icon ? <AppIcon name={icon} size={20} color={textColor} /> : null}
      <AppText style={[styles.label, { color: textColor }]}>{label}</AppText>
    </AppPressable>
  );
}

// Over a picture of the camera both themes look alike.
const GLASS = withAlpha(legacyColors.black, 0x99);
const DANGER = '#ff8a8a';

const makeStyles = () =>
  StyleSheet.create({
    screen: { flex: 1, backgroundColor: legacyColors.black },
    bar: {
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    title: {
      flex: 1,
      fontFamily: font.bold,
      fontSize: textSize.title,
      color: legacyColors.white,
      textAlign: textStart(),
    },
    close: {
      width: touchSize,
      height: touchSize,
      borderRadius: touchSize / 2,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: GLASS,
    },
    middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: space.large },
    refusal: {
      marginTop: space.large,
      fontFamily: font.bold,
      fontSize: textSize.title,
      color: legacyColors.white,
      textAlign: 'center',
    },
    hint: { marginTop: space.small, color: legacyColors.white, textAlign: 'center' },
    footer: {
      width: '100%',
      maxWidth: 480,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      gap: space.medium,
    },
    message: { padding: space.large, borderRadius: radius.large, backgroundColor: GLASS },
    text: { color: legacyColors.white, textAlign: 'center' },
    action: {
      minHeight: 48,
      padding: space.medium,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.small,
    },
    disabled: { opacity: 0.5 },
    label: { fontFamily: font.bold, fontSize: textSize.body },
    veil: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: GLASS,
    },
  });
