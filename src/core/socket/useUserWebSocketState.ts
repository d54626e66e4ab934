import { useSyncExternalStore } from 'react';
import { UserWebsocket, type UserWebSocketConnectionSnapshot } from './userWebsocket';

export function useUserWebSocketState(): UserWebSocketConnectionSnapshot {
  const { subscribeConnection, getConnectionSnapshot } = UserWebsocket.getInstance();
  return useSyncExternalStore(subscribeConnection, getConnectionSnapshot, getConnectionSnapshot);
}
