import { Linking } from 'react-native';

/** Opens this app's page in the settings of the system. Null where there is none. */
export const openAppSettings: (() => Promise<void>) | null = () => Linking.openSettings();

/** Opens the settings of the system at their beginning: the network, the time, the display. */
export const openSystemSettings: (() => Promise<void>) | null = () =>
  Linking.sendIntent('android.settings.SETTINGS');

/** Where people join another Wi-Fi network. Null where there is no such page. */
export const openWifiSettings: (() => Promise<void>) | null = () =>
  Linking.sendIntent('android.settings.WIFI_SETTINGS');
