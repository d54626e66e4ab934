import { useEffect } from 'react';
import { createWakeLock } from './wakeLock';

const wakeLock = createWakeLock();

/** Keeps the screen on while it is mounted: a panel has its own clock to sleep behind. */
export function PanelWakeLock() {
  useEffect(() => wakeLock.hold(), []);
  return null;
}
