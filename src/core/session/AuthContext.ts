import { createContext, useContext } from 'react';
import type { SessionResult } from './createSessionController';
import { sessionStore } from './sessionStore';

export interface AuthContextValue {
  /** Only while signed in. */
  token: string | null;
  /** Whether the introduction is shown next. */
  setIsFirst: (isFirst: boolean) => void;
  guest: boolean;
}

export const AuthContext = createContext<AuthContextValue>({
  token: null,
  setIsFirst: () => undefined,
  guest: false,
});

export function useAuth() {
  const { token, setIsFirst } = useContext(AuthContext);
  return {
    getToken: () => token,

    /**
     * `sessionGeneration` comes with the reply that brought the token. The start-up run notices the
     * sign-in by itself and shows the introduction.
     */
    logIn: (received: unknown, sessionGeneration?: number): Promise<SessionResult> =>
      sessionStore.signIn(received, sessionGeneration),

    logOut(): Promise<SessionResult> {
      setIsFirst(false);
      return sessionStore.signOut();
    },
  };
}
