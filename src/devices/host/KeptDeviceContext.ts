import { createContext, useContext } from 'react';
import type { KeptDevice } from './keptDevice';

const Context = createContext<KeptDevice | null>(null);

export const KeptDeviceProvider = Context;

/** The device that a widget stands for. */
export function useKeptDevice(): KeptDevice {
  const device = useContext(Context);
  if (!device) throw new Error('A device is commanded only inside HomeDevice.');
  return device;
}
