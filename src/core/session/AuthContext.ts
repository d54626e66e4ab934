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

    /** `sessionGeneration` comes with the reply that brought the token. */
    async logIn(received: unknown, sessionGeneration?: number): Promise<SessionResult> {
      const result = await sessionStore.signIn(received, sessionGeneration);
      if (result.ok) setIsFirst(true);
      return result;
    },

    logOut(): Promise<SessionResult> {
      setIsFirst(false);
      return sessionStore.signOut();
    },
  };
}
