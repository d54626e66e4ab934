import type { ResourceId } from './model/types';

/** Every screen is reached by its name in this table. */
export const routes = Object.freeze({
  WELCOME: 'Welcome',
  LOGIN: 'Login',
  SIGNUP: 'SignUp',
  PRIVACY: 'Privacy',
  PASSWORD_RECOVER: 'PasswordRecover',
  TABS: 'Tabs',
  HOME: 'Home',
  SCENES: 'Scenes',
  PRODUCTS: 'Products',
  ACCOUNT: 'Account',
  CAMERA: 'Camera',
  MUSIC: 'Music',
  FAMILY_SETTINGS: 'FamilySettings',
  ACCESS_MANAGEMENT: 'AccessManagement',
  ZONE_EDIT: 'ZoneEdit',
  ZONE_DETAIL: 'ZoneDetail',
  REGISTRATION_DETAIL: 'RegistrationDetail',
  REGISTRATION_EDIT: 'RegistrationEdit',
  REGISTRATION_ABOUT: 'RegistrationAbout',
  REGISTRATION_UPDATE: 'RegistrationUpdate',
  REGISTRATION_SETTINGS: 'RegistrationSettings',
  PRODUCT_LIST: 'ProductList',
  PRODUCT_DETAIL: 'ProductDetail',
  PRODUCT_SETUP: 'ProductSetup',
  PROFILE: 'Profile',
  QR_CODE: 'QrCode',
  PASSWORD_CHANGE: 'PasswordChange',
  PHONE_NUMBER_CHANGE: 'PhoneNumberChange',
  SESSION_MANAGEMENT: 'SessionManagement',
  SUPPORT_CONTACT: 'SupportContact',
  SCENE_BUILDER: 'SceneBuilder',
  CAMERA_EDIT: 'CameraEdit',
} as const);

export type RouteName = (typeof routes)[keyof typeof routes];

/**
 * What the navigating screen passes along: plain values that survive a reload of the page. The screen
 * reads the live home by them. Features add the parameters of their own screens here.
 */
export type RouteParams = {
  Welcome: undefined;
  Login: undefined;
  SignUp: undefined;
  Privacy: undefined;
  PasswordRecover: undefined;
  /** The tab to begin with; the home when left out. */
  Tabs: { screen: 'Account' } | undefined;
  Home: undefined;
  Scenes: undefined;
  Products: undefined;
  Account: undefined;
  Camera: undefined;
  Music: undefined;
  Profile: undefined;
  QrCode: undefined;
  PasswordChange: undefined;
  PhoneNumberChange: undefined;
  SessionManagement: undefined;
  SupportContact: undefined;
  /** Null makes a new one. */
  FamilySettings: { familyPK: ResourceId | null };
  /** `edit`: whether the one who opens it may change anything. */
  AccessManagement: { familyPK: ResourceId; memberPK: ResourceId; edit: boolean };
  /** A room of the home on the screen; null makes a new one. */
  ZoneEdit: { zonePK: ResourceId | null };
  ZoneDetail: { zonePK: ResourceId };
  RegistrationDetail: { registrationPK: ResourceId };
  RegistrationEdit: { registrationPK: ResourceId };
  RegistrationAbout: { registrationPK: ResourceId };
  RegistrationUpdate: { registrationPK: ResourceId };
  RegistrationSettings: { registrationPK: ResourceId };
  /** A listed scene; null makes a new one. */
  SceneBuilder: { scenePK: ResourceId | null };
  /** Null adds one. Without a home it is a camera of the phone itself. */
  CameraEdit: { cameraID: ResourceId | null; homeID?: ResourceId };
  ProductList: { categoryPK: ResourceId };
  ProductDetail: { productPK: ResourceId };
  /** The home that the device is for. */
  ProductSetup: { productPK: ResourceId; familyPK: ResourceId };
};

declare global {
  // React Navigation reads the screens' parameters from this place.
  namespace ReactNavigation {
    interface RootParamList extends RouteParams {}
  }
}
