import { createContext, useContext, type ReactNode } from 'react';

/** How someone who cannot drag moves a device within its room. */
export interface DeviceReorderAccessibility {
  onMoveUp?: () => void;
  onMoveDown?: () => void;
  /** Where it stands in its room, counted from one. */
  place: number;
  /** How many devices the room has. */
  count: number;
  /** A new order is being saved. */
  busy: boolean;
}

const Context = createContext<DeviceReorderAccessibility | null>(null);

export function DeviceReorderAccessibilityProvider({
  value = null,
  children,
}: {
  value?: DeviceReorderAccessibility | null;
  children: ReactNode;
}) {
  return <Context value={value}>{children}</Context>;
}

export const useDeviceReorderAccessibility = () => useContext(Context);
