import { type ComponentRef, useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import type Svg from 'react-native-svg';
import { userApi } from '../../core/api/endpoints/userApi';
import { useApiResource } from '../../core/api/useApiResource';
import { appConfig } from '../../core/config/appConfig';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { isPlainRecord } from '../../core/model/records';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { pictureAsText, sharePicture } from '../../platform/sharePicture';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { showAppMessage } from '../../ui/dialogs/flash';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PageColumn } from '../../ui/surface/PageColumn';
import { AppText } from '../../ui/text/AppText';
import { resolveImageAddress } from '../../ui/text/imageAddress';
import type { UserInfo } from './AccountProfileHero';
import { QrCode } from './QrCode';

interface UserCode extends UserInfo {
  user_id: string;
}
const isUserCode = (data: unknown): data is UserCode =>
  isPlainRecord(data) && typeof data['user_id'] === 'string';
const neverEmpty = () => false;

/** The code by which the owner of a home adds its user. */
export function AccountQrCodePrinter() {
  const user = useApiResource(userApi.getUserInfo, { validate: isUserCode, isEmpty: neverEmpty });
  const { request, data } = user;
  useEffect(() => void request(), [request]);
  if (data) return <Printer user={data} />;
  return (
    <AppScreen>
      <AppHeader back title={i18n.t('account.qrCode')} />
      <ReadState of={user} />
    </AppScreen>
  );
}

function Printer({ user }: { user: UserCode }) {
  const styles = useThemedStyles(makeStyles);
  const { width, height } = useWindowDimensions();
  const size = Math.min(0.65 * width, 0.4 * height);
  const logo = useLogo();
  const code = useRef<ComponentRef<typeof Svg>>(null);
  const { isSharing, share } = useSharing(code);
  const name = `${user.first_name ?? ''} ${user.last_name ?? ''}`.trim();
  return (
    <AppScreen>
      <AppHeader
        back
        title={i18n.t('account.qrCode')}
        right={
          <AppIconButton
            name="share"
            size={24}
            accessibilityLabel={i18n.t('account.qrCodeShare')}
            busy={isSharing}
            onPress={() => void share()}
          />
        }
      />
      <PageColumn>
        <View style={styles.card}>
          <View role="img" aria-label={i18n.t('account.qrCode')} style={styles.frame}>
            <QrCode ref={code} text={user.user_id} size={size} logo={logo} />
          </View>
          {name ? (
            <AppText numberOfLines={1} style={styles.name}>
              {name}
            </AppText>
          ) : null}
          {user.phone_number ? <AppText style={styles.quiet}>{user.phone_number}</AppText> : null}
          <View style={styles.divider} />
          <AppText style={styles.title}>{i18n.t('account.qrCodeTitle')}</AppText>
          <AppText style={styles.quiet}>{i18n.t('account.qrCodeHint')}</AppText>
        </View>
      </PageColumn>
    </AppScreen>
  );
}

/** The logo as data, not as an address: a browser exports no drawing with pictures of other sites. */
function useLogo(): string | null {
  const { logo_square: address } = useStore(runtimeConfig);
  const [logo, setLogo] = useState<string | null>(null);
  useEffect(() => {
    const uri = resolveImageAddress(address, appConfig.serverHttpBaseUrl);
    // A code without a logo serves as well.
    if (uri) pictureAsText(uri).then(setLogo, () => undefined);
  }, [address]);
  return logo;
}

function useSharing(code: React.RefObject<ComponentRef<typeof Svg> | null>) {
  const [isSharing, setSharing] = useState(false);
  async function share() {
    setSharing(true);
    try {
      const picture = await new Promise<string>((resolve, reject) => {
        if (code.current) code.current.toDataURL(resolve);
        else reject(new Error('The code is not drawn yet.'));
      });
      await sharePicture(picture, 'qr-code.png', i18n.t('account.qrCode'));
    } catch (error) {
      // The person closed the sheet without sharing, which is no failure.
      if (!(error instanceof Error && error.name === 'AbortError')) {
        showAppMessage({ message: i18n.t('account.qrCodeShareError'), type: 'danger' });
      }
    }
    setSharing(false);
  }
  return { isSharing, share };
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      padding: space.huge,
      alignItems: 'center',
      gap: space.small,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    frame: { padding: space.medium, borderRadius: radius.medium, backgroundColor: '#ffffff' },
    name: { marginTop: space.medium, fontFamily: font.bold, fontSize: textSize.title },
    quiet: { color: theme.textSecondary, textAlign: 'center' },
    divider: {
      alignSelf: 'stretch',
      height: 1,
      marginVertical: space.medium,
      backgroundColor: theme.divider,
    },
    title: { fontFamily: font.bold, fontSize: textSize.body },
  });
