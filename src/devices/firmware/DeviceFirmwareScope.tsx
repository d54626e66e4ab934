import { createContext, type ReactNode, useContext } from 'react';
import type { Registration } from '../../core/model/types';

const DeviceFirmwareContext = createContext<Registration | null>(null);

/** Tells the firmware notices inside which device they speak of. */
export function DeviceFirmwareScope({ reg, children }: { reg: Registration; children: ReactNode }) {
  return <DeviceFirmwareContext value={reg}>{children}</DeviceFirmwareContext>;
}

export const useFirmwareRegistration = () => useContext(DeviceFirmwareContext);
