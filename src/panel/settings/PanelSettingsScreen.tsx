import { useIsFocused } from '@react-navigation/native';
import { type ComponentType, useEffect } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { panelText } from '../../i18n/panelText';
import { space } from '../../theme/measures';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PageColumn } from '../../ui/surface/PageColumn';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { PanelAccessSettings } from './access/PanelAccessSettings';
import { AdministrationView } from './AdministrationView';
import { columnsFor, CONTENT_WIDTH } from './columns';
import { PanelScreenSaverSettings } from './PanelScreenSaverSettings';
import { ChangePinView, UnlockView } from './PinViews';
import { SettingsNotice } from './SettingsNotice';
import { SettingsOverview } from './SettingsOverview';
import { goTo, type SettingsView, VIEWS } from './settingsPlace';
import { SetupState } from './SetupState';
import { usePanel } from './usePanel';
import { type SettingsViewProps, usePanelSettings } from './usePanelSettings';

const CONTENT: Readonly<Record<SettingsView, ComponentType<SettingsViewProps>>> = {
  overview: SettingsOverview,
  unlock: UnlockView,
  admin: AdministrationView,
  pin: ChangePinView,
  access: AccessView,
  screenSaver: ScreenSaverView,
};

/**
 * The wall panel's own settings. `setup`: in place of all the rest, as long as the panel may not show
 * a home; the administrator can mend that from here.
 */
export function PanelSettingsScreen({ setup = false }: { setup?: boolean }) {
  return setup ? <SettingsPage setup isActive /> : <SettingsTab />;
}

function SettingsTab() {
  const isActive = useIsFocused();
  useEffect(() => {
    if (!isActive) goTo('overview');
  }, [isActive]);
  return <SettingsPage isActive={isActive} />;
}

function SettingsPage({ isActive, setup = false }: { isActive: boolean; setup?: boolean }) {
  const settings = usePanelSettings(isActive);
  const { view, notice, admin, pending, back } = settings;
  const { title, parent, hasForm, maxWidth = CONTENT_WIDTH } = VIEWS[view];
  const Content = CONTENT[view];
  const { width } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const tabBarSpace = useTabBarSpace();
  const columns = columnsFor(width - insets.left - insets.right);
  const inset = columns === 2 ? space.huge : space.screen;
  return (
    <AppScreen>
      <PageColumn
        // Another view begins at its top.
        key={view}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={{
          maxWidth: maxWidth + 2 * inset,
          paddingHorizontal: inset,
          paddingBottom: space.huge + (setup ? insets.bottom : tabBarSpace),
        }}
      >
        <AppHeader
          title={panelText(title)}
          subtitle={parent ? null : panelText('settingsDescription')}
          back={parent !== null}
          backDisabled={pending}
          onBackPress={back}
          right={view === 'admin' ? <LockButton disabled={pending} /> : null}
          style={{ maxWidth: '100%', paddingHorizontal: 0 }}
        />
        {/* A form needs the room above the keyboard. */}
        {setup && !hasForm ? <SetupState /> : null}
        {notice ? <SettingsNotice icon="check-circle-outline" message={panelText(notice)} /> : null}
        <AppErrorMessage visible error={admin.error} />
        <Content settings={settings} columns={columns} />
      </PageColumn>
    </AppScreen>
  );
}

function LockButton({ disabled }: { disabled: boolean }) {
  const panel = usePanel();
  return (
    <AppIconButton
      name="lock-outline"
      size={24}
      accessibilityLabel={panelText('lock')}
      disabled={disabled}
      onPress={() => panel.lock()}
    />
  );
}

function AccessView({ settings, columns }: SettingsViewProps) {
  return (
    <PanelAccessSettings
      columns={columns}
      onSaved={() => goTo('admin', 'accessSaved')}
      onStateChange={settings.reportForm}
    />
  );
}

function ScreenSaverView({ settings }: SettingsViewProps) {
  return (
    <PanelScreenSaverSettings
      onSaved={() => goTo('admin', 'screenSaverSaved')}
      onStateChange={settings.reportForm}
    />
  );
}
