import { requestForegroundPermissionsAsync } from 'expo-location';

/**
 * Asks for the permission without which Android keeps the name of the Wi-Fi to itself: whoever knows
 * the network knows the place. An approximate place is not enough.
 */
export async function allowWifiName(): Promise<boolean> {
  const { granted, android } = await requestForegroundPermissionsAsync();
  return granted && android?.accuracy !== 'coarse';
}
