import { useEffect, useState } from 'react';
import { useUserWebSocketState } from './useUserWebSocketState';

/** Milliseconds that the first connection may take before it counts as missing. */
const PATIENCE = 1500;

/** Whether the app has just started to connect: that is not "offline" yet. */
export function useFirstConnection(): boolean {
  const { connected, retryCount, reason } = useUserWebSocketState();
  const isFirst = !connected && retryCount === 0 && reason === null;
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    if (!isFirst) return undefined;
    const timer = setTimeout(() => setIsLate(true), PATIENCE);
    return () => clearTimeout(timer);
  }, [isFirst]);
  return isFirst && !isLate;
}
