import type { ComponentType } from 'react';
import { buildConfig } from '../../core/config/buildConfig';
import { type RouteParams, routes } from '../../core/routes';
import { withDeviceAccess } from '../../admin/registration/withDeviceAccess';
import { WelcomeScreen } from '../../auth/WelcomeScreen';
import { HomeScreen } from '../../home/HomeScreen';
import type { PlainTextKey } from '../../i18n/i18n';
import type { IconName } from '../../ui/text/AppIcon';
import type { Ahead } from '../../ui/state/lazyPart';
import { type LoadScreen, lazyScreen } from './lazyScreen';

interface ScreenRow {
  name: keyof RouteParams;
  Screen: ComponentType;
  /** The editions that have the screen. Whether a wall panel may open it, its policy says. */
  editions: 'phone' | 'panel' | 'both';
}

interface TabRow extends ScreenRow {
  title: PlainTextKey;
  icon: IconName;
}

const isOf = (editions: ScreenRow['editions'], isPanel = false): boolean =>
  editions === 'both' || editions === (isPanel ? 'panel' : 'phone');

/** The screen is loaded when it is first opened: only what the first ones need starts with the app. */
const screen = (
  name: ScreenRow['name'],
  editions: ScreenRow['editions'],
  load: LoadScreen,
  ahead: Ahead = 'rest',
): ScreenRow => ({
  name,
  editions,
  Screen: lazyScreen(load, isOf(editions, buildConfig.extra.panel) ? ahead : null),
});

/** The same for a screen about one device, which opens only for those who have the right. */
const deviceScreen = (
  name: ScreenRow['name'],
  editions: ScreenRow['editions'],
  capability: 'canUse' | 'canEdit',
  load: LoadScreen,
): ScreenRow => {
  const row = screen(name, editions, load);
  return { ...row, Screen: withDeviceAccess(row.Screen, capability) };
};

/** What opens before somebody has signed in. A wall panel neither makes accounts nor recovers them. */
export const SIGN_IN_SCREENS: readonly ScreenRow[] = [
  { name: routes.WELCOME, editions: 'both', Screen: WelcomeScreen },
  screen(
    routes.LOGIN,
    'both',
    () => import('../../auth/LoginScreen').then((module) => module.LoginScreen),
    'signIn',
  ),
  screen(
    routes.SIGNUP,
    'phone',
    () => import('../../auth/SignUpScreen').then((module) => module.SignUpScreen),
    'signIn',
  ),
  screen(
    routes.PASSWORD_RECOVER,
    'phone',
    () => import('../../auth/PasswordRecover').then((module) => module.PasswordRecover),
    'signIn',
  ),
  screen(
    routes.PRIVACY,
    'both',
    () => import('../../auth/PrivacyScreen').then((module) => module.PrivacyScreen),
    'signIn',
  ),
];

/** The tabs in reading order. */
export const TABS: readonly TabRow[] = [
  { name: routes.HOME, editions: 'both', Screen: HomeScreen, title: 'app.home', icon: 'home' },
  {
    ...screen(routes.SCENES, 'phone', () =>
      import('../../scenes/list/SceneScreen').then((module) => module.SceneScreen),
    ),
    title: 'scenes.sceneScreen',
    icon: 'wb-incandescent',
  },
  {
    ...screen(routes.SCENES, 'panel', () =>
      import('../../panel/scenes/PanelSceneScreen').then((module) => module.PanelSceneScreen),
    ),
    title: 'scenes.sceneScreen',
    icon: 'wb-incandescent',
  },
  {
    ...screen(routes.CAMERA, 'panel', () =>
      import('../../media/cameras/CameraScreen').then((module) => module.CameraScreen),
    ),
    title: 'camera.camerasScreen',
    icon: 'videocam',
  },
  {
    ...screen(routes.MUSIC, 'panel', () =>
      import('../../media/music/MusicScreen').then((module) => module.MusicScreen),
    ),
    title: 'app.music',
    icon: 'music-note',
  },
  {
    ...screen(routes.PRODUCTS, 'phone', () =>
      import('../../products/catalogue/CategoryList').then((module) => module.CategoryList),
    ),
    title: 'app.products',
    icon: 'device-hub',
  },
  {
    ...screen(routes.ACCOUNT, 'phone', () =>
      import('../../admin/account/AccountScreen').then((module) => module.AccountScreen),
    ),
    title: 'app.account',
    icon: 'person',
  },
  {
    ...screen(routes.ACCOUNT, 'panel', () =>
      import('../../panel/settings/PanelSettingsScreen').then(
        (module) => module.PanelSettingsScreen,
      ),
    ),
    title: 'app.panelSettings',
    icon: 'person',
  },
];

/** What opens above the tabs. */
export const SCREENS: readonly ScreenRow[] = [
  screen(routes.ZONE_DETAIL, 'both', () =>
    import('../../admin/zone/ZoneDetail').then((module) => module.ZoneDetail),
  ),
  screen(routes.ZONE_EDIT, 'phone', () =>
    import('../../admin/zone/ZoneEdit').then((module) => module.ZoneEdit),
  ),
  screen(routes.FAMILY_SETTINGS, 'phone', () =>
    import('../../admin/home/FamilySettings').then((module) => module.FamilySettings),
  ),
  screen(routes.ACCESS_MANAGEMENT, 'phone', () =>
    import('../../admin/home/members/AccessManagement').then((module) => module.AccessManagement),
  ),
  screen(routes.PROFILE, 'phone', () =>
    import('../../admin/account/profile/AccountProfile').then((module) => module.AccountProfile),
  ),
  screen(routes.QR_CODE, 'phone', () =>
    import('../../admin/account/AccountQrCodePrinter').then(
      (module) => module.AccountQrCodePrinter,
    ),
  ),
  screen(routes.PASSWORD_CHANGE, 'phone', () =>
    import('../../admin/account/AccountPasswordChange').then(
      (module) => module.AccountPasswordChange,
    ),
  ),
  screen(routes.PHONE_NUMBER_CHANGE, 'phone', () =>
    import('../../admin/account/AccountPhoneNumberChange').then(
      (module) => module.AccountPhoneNumberChange,
    ),
  ),
  screen(routes.SESSION_MANAGEMENT, 'phone', () =>
    import('../../admin/account/sessions/AccountSession').then((module) => module.AccountSession),
  ),
  screen(routes.SUPPORT_CONTACT, 'phone', () =>
    import('../../admin/account/SupportContact').then((module) => module.SupportContact),
  ),
  deviceScreen(routes.REGISTRATION_DETAIL, 'phone', 'canUse', () =>
    import('../../admin/registration/RegistrationDetail').then(
      (module) => module.RegistrationDetail,
    ),
  ),
  deviceScreen(routes.REGISTRATION_ABOUT, 'both', 'canUse', () =>
    import('../../admin/registration/RegistrationAbout').then((module) => module.RegistrationAbout),
  ),
  deviceScreen(routes.REGISTRATION_EDIT, 'phone', 'canEdit', () =>
    import('../../admin/registration/RegistrationEdit').then((module) => module.RegistrationEdit),
  ),
  deviceScreen(routes.REGISTRATION_SETTINGS, 'phone', 'canEdit', () =>
    import('../../admin/registration/RegistrationSettings').then(
      (module) => module.RegistrationSettings,
    ),
  ),
  deviceScreen(routes.REGISTRATION_UPDATE, 'phone', 'canUse', () =>
    import('../../devices/firmware/RegistrationUpdate').then((module) => module.RegistrationUpdate),
  ),
  screen(routes.PRODUCT_SETUP, 'phone', () =>
    import('../../products/setup/ProductSetup').then((module) => module.ProductSetup),
  ),
  screen(routes.SCENE_BUILDER, 'phone', () =>
    import('../../scenes/builder/SceneBuilderScreen').then((module) => module.SceneBuilderScreen),
  ),
  screen(routes.CAMERA_EDIT, 'phone', () =>
    import('../../media/cameras/LegacyCameraEdit').then((module) => module.LegacyCameraEdit),
  ),
  screen(routes.CAMERA_EDIT, 'panel', () =>
    import('../../panel/cameras/ProtectedCameraEdit').then((module) => module.ProtectedCameraEdit),
  ),
  screen(routes.PRODUCT_LIST, 'phone', () =>
    import('../../products/catalogue/ProductList').then((module) => module.ProductList),
  ),
  screen(routes.PRODUCT_DETAIL, 'phone', () =>
    import('../../products/catalogue/ProductDetail').then((module) => module.ProductDetail),
  ),
];

export function screensOf<Row extends ScreenRow>(rows: readonly Row[], isPanel: boolean): Row[] {
  return rows.filter(({ editions }) => isOf(editions, isPanel));
}
