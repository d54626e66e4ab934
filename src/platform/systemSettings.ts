import { Linking } from 'react-native';

/** Opens this app's page in the settings of the system. Null where there is none. */
export const openAppSettings: (() => Promise<void>) | null = () => Linking.openSettings();
