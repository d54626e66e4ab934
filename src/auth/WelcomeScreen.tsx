import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Dimensions, StatusBar, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { buildConfig } from '../core/config/buildConfig';
import { runtimeConfig } from '../core/config/runtimeConfig';
import { routes } from '../core/routes';
import { useStore } from '../core/shapes/useStore';
import { row, select } from '../i18n/direction';
import { i18n } from '../i18n/i18n';
import { legacyColors } from '../theme/palettes';
import { usePageTitle } from '../ui/accessibility/usePageTitle';
import { AppButton } from '../ui/buttons/AppButton';
import { AppGrowView } from '../ui/buttons/AppGrowView';
import { AppIconButton } from '../ui/buttons/AppIconButton';
import { AppPressable } from '../ui/buttons/AppPressable';
import { AppLanguageBottomSheet } from '../ui/dialogs/AppLanguageBottomSheet';
import { fetchAhead } from '../ui/state/lazyPart';
import { AppImage } from '../ui/text/AppImage';
import { AppImageBackground } from '../ui/text/AppImageBackground';
import { AppText } from '../ui/text/AppText';

// Measured once, so that the logo keeps its size when a keyboard or a rotation changes the window.
const LOGO_HEIGHT = Dimensions.get('window').height * 0.12;

/** Stands on the brand's own picture, so its colours are the same in every theme. */
export function WelcomeScreen() {
  useEffect(() => void fetchAhead('signIn'), []);
  usePageTitle('');
  const navigation = useNavigation();
  const { welcome_poster, logo_complete } = useStore(runtimeConfig);
  const { top, bottom } = useSafeAreaInsets();
  const isPanel = buildConfig.extra.panel;
  // Without a distance at the top, a notice stands between the poster and the status bar.
  const isUnderStatusBar = useIsFocused() && top > 0;
  return (
    <AppImageBackground source={{ uri: welcome_poster }} style={styles.poster}>
      {isUnderStatusBar ? <StatusBar barStyle="light-content" /> : null}
      <View role="main" style={styles.page}>
        <View style={[styles.logoBlock, { top: 60 + top }]}>
          <AppGrowView toValue={1} style={styles.logoFrame}>
            <AppImage
              source={logo_complete}
              contentFit="contain"
              accessibilityLabel={buildConfig.name}
              style={styles.logo}
            />
          </AppGrowView>
        </View>
        <View style={[styles.topRow, { top: top + 10, flexDirection: row() }]}>
          {isPanel ? null : <LanguageButton />}
        </View>
        <View style={styles.ways}>
          <AppButton
            title={i18n.t('auth.signIn')}
            focusColor={legacyColors.white}
            style={styles.signIn}
            onPress={() => navigation.navigate(routes.LOGIN)}
          />
          {isPanel ? null : (
            <AppPressable
              accessibilityLabel={i18n.t('auth.createAccount')}
              focusColor={legacyColors.white}
              onPress={() => navigation.navigate(routes.SIGNUP)}
              style={styles.create}
            >
              <AppText style={styles.createLabel}>{i18n.t('auth.createAccount')}</AppText>
            </AppPressable>
          )}
        </View>
        <Footer bottom={20 + bottom} />
      </View>
    </AppImageBackground>
  );
}

function LanguageButton() {
  const [choosing, setChoosing] = useState(false);
  return (
    <>
      <AppIconButton
        name="language"
        size={24}
        color={legacyColors.white}
        accessibilityLabel={i18n.t('auth.selectLanguage')}
        onPress={() => setChoosing(true)}
        style={styles.language}
      />
      <AppLanguageBottomSheet visible={choosing} onClose={() => setChoosing(false)} />
    </>
  );
}

function Footer({ bottom }: { bottom: number }) {
  const poweredBy = useStore(runtimeConfig, (detail) => detail.powered_by);
  const version = `${buildConfig.name} ${i18n.t('app.version')} ${buildConfig.version}`;
  return (
    <AppText
      style={[styles.footer, { marginBottom: bottom, writingDirection: select('rtl', 'ltr') }]}
    >
      {`${version}\n${poweredBy ? `${i18n.t('app.poweredBy')} ${poweredBy}` : ''}`}
    </AppText>
  );
}

const styles = StyleSheet.create({
  // Shows until the poster is there: everything on it is white.
  poster: { flex: 1, backgroundColor: legacyColors.dark },
  page: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  logoBlock: {
    position: 'absolute',
    width: '100%',
    paddingTop: 15,
    alignItems: 'center',
  },
  logoFrame: { width: '90%' },
  logo: { width: '100%', height: LOGO_HEIGHT },
  topRow: { position: 'absolute', left: 24, right: 24, justifyContent: 'space-between' },
  language: { borderRadius: 22, backgroundColor: 'rgba(0,0,0,0.25)' },
  ways: { width: '90%', maxWidth: 480, marginBottom: 10 },
  // As high as the box beneath.
  signIn: { minHeight: 52 },
  create: {
    width: '100%',
    paddingVertical: 12,
    marginVertical: 6,
    alignItems: 'center',
    borderWidth: 1.5,
    borderRadius: 10,
    borderColor: 'rgba(255,255,255,0.7)',
  },
  createLabel: { fontSize: 16, color: legacyColors.white, textAlign: 'center' },
  footer: {
    fontSize: 9,
    color: 'rgba(255,255,255,0.7)',
    textAlign: 'center',
  },
});
