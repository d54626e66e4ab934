import { useEffect, useMemo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { buildConfig } from '../core/config/buildConfig';
import { AuthContext } from '../core/session/AuthContext';
import { sessionStore } from '../core/session/sessionStore';
import { useStore } from '../core/shapes/useStore';
import { localeStore } from '../i18n/localeStore';
import { hideSplash, keepSplash } from '../platform/splash';
import { ThemeProvider, useActiveTheme } from '../theme/ThemeProvider';
import { inertProps } from '../ui/accessibility/inertProps';
import { everyTouch } from '../ui/buttons/everyTouch';
import { DialogHost } from '../ui/dialogs/DialogHost';
import { FlashHost } from '../ui/dialogs/FlashHost';
import { GestureRoot } from '../ui/motion/GestureRoot';
import { AppLoadingIndicator } from '../ui/surface/AppLoadingIndicator';
import { ScreenBoundary } from './ScreenBoundary';
import { IntroScreen } from './introduction/IntroScreen';
import { AuthNavigator } from './navigation/AuthNavigator';
import { RootNavigator } from './navigation/RootNavigator';
import { PanelAccess, PanelFrame } from './PanelFrame';
import { beginStart } from './startup/begin';
import { appFont, startup } from './startup/startup';
import { StartupStateScreen } from './startup/StartupStateScreen';
import { ERROR_STATES, type StartupState } from './startup/states';
import { ThemedChrome } from './ThemedChrome';

// The launch picture is a nicety: without it the first screen comes all the same.
keepSplash().catch(() => undefined);

// The font loads only now that the code was read: its time limit would be used up otherwise.
void appFont.load();

/**
 * Chooses what stands on the screen: the loading view, what went wrong at start-up, the sign-in
 * screens, the introduction, or the home.
 */
export function App() {
  const { status, detail, showsKeptHome } = useStore(startup);
  const font = useStore(appFont);
  const locale = useStore(localeStore);

  useEffect(beginStart, []);

  if ((status === 'loading' && !showsKeptHome) || font.status === 'loading') {
    return (
      <ThemeProvider>
        <PanelFrame>
          <LoadingView />
        </PanelFrame>
      </ThemeProvider>
    );
  }

  const shown = font.status === 'error' ? 'font-error' : status;
  // A known home says by itself that the service cannot be reached.
  const hasFailed = ERROR_STATES.has(shown) && !(showsKeptHome && shown === 'network-error');
  return (
    <GestureRoot
      {...everyTouch}
      style={{ flex: 1 }}
      onLayout={() => void hideSplash().catch(() => undefined)}
    >
      {/* Without known insets it would draw nothing at first, when the launch picture has just gone. */}
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <ThemeProvider>
          <ScreenBoundary>
            <PanelFrame canSleep={!hasFailed}>
              {/* A new language rebuilds every screen, since their styles hold the reading direction. */}
              <ThemedChrome key={locale}>
                {hasFailed && !showsKeptHome ? null : (
                  <View {...inertProps(hasFailed)} style={{ flex: 1 }}>
                    <Content />
                  </View>
                )}
                {hasFailed ? <StartupTrouble status={shown} detail={detail} /> : null}
                <DialogHost />
              </ThemedChrome>
            </PanelFrame>
          </ScreenBoundary>
        </ThemeProvider>
      </SafeAreaProvider>
    </GestureRoot>
  );
}

/** Covers the home of the last run, if that is there. */
function StartupTrouble({ status, detail }: StartupState) {
  const retry = () => (status === 'font-error' ? appFont.load() : startup.startAsync());
  return (
    <View style={StyleSheet.absoluteFill}>
      <StartupStateScreen
        status={status}
        detail={detail}
        onRetry={() => void retry()}
        onContinue={() => void startup.continueAfterUpdate()}
      />
    </View>
  );
}

function LoadingView() {
  const { theme } = useActiveTheme();
  return (
    <View style={{ flex: 1, backgroundColor: theme.background }}>
      <AppLoadingIndicator visible />
    </View>
  );
}

function Content() {
  // Also the token that the service has still to confirm, while the home of the last run is shown.
  const token = useStore(sessionStore, (session) => session.token);
  const generation = useStore(sessionStore, (session) => session.generation);
  const isFirst = useStore(startup, (snapshot) => snapshot.isFirst);
  const auth = useMemo(
    () => ({ token, setIsFirst: startup.setIsFirst, guest: false as const }),
    [token],
  );
  let screens: ReactNode;
  if (!token) screens = <AuthNavigator />;
  else if (isFirst && !buildConfig.extra.panel)
    screens = <IntroScreen setIsFirst={startup.setIsFirst} />;
  else screens = <RootNavigator key={generation} />;
  return (
    <AuthContext value={auth}>
      <PanelAccess>{screens}</PanelAccess>
      <FlashHost />
    </AuthContext>
  );
}
