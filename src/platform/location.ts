import {
  getForegroundPermissionsAsync,
  getLastKnownPositionAsync,
  type LocationObject,
} from 'expo-location';

/** Never asks for the permission. Null without it, and when the phone has no position yet. */
export async function lastKnownLocation(): Promise<LocationObject | null> {
  const { granted } = await getForegroundPermissionsAsync();
  return granted ? getLastKnownPositionAsync() : null;
}
