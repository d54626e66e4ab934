import { useAuthRequest } from 'expo-auth-session/providers/google';
import { maybeCompleteAuthSession } from 'expo-web-browser';
import { useEffect, useEffectEvent } from 'react';
import { Platform } from 'react-native';
import { buildSettings } from './buildSettings';

// In a browser Google comes back to a page of its own, which hands over to the one that waits.
maybeCompleteAuthSession();

type SignIn = () => void;

function useSignIn(onToken: (accessToken: string) => void): SignIn {
  const { androidClientId, iosClientId, webClientId } = buildSettings.google;
  const [, response, prompt] = useAuthRequest({ androidClientId, iosClientId, webClientId });
  const takeToken = useEffectEvent(onToken);
  useEffect(() => {
    if (response?.type === 'success') takeToken(response.authentication?.accessToken ?? '');
  }, [response]);
  return () => void prompt({ showInRecents: true });
}

const { androidClientId, webClientId } = buildSettings.google ?? {};
const isSetUp = Boolean(Platform.OS === 'web' ? webClientId : androidClientId);

/** Opens Google's sign-in. Null in a build without the app's ids, where the library would throw. */
export const useGoogleSignIn: (onToken: (accessToken: string) => void) => SignIn | null = isSetUp
  ? useSignIn
  : () => null;
