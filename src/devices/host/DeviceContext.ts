import { createContext, useContext } from 'react';
import type { ResourceId } from '../../core/model/types';

const Context = createContext<ResourceId | undefined>(undefined);

/** Tells what stands inside a card or a dialog which device it speaks of. */
export const DeviceProvider = Context;
export const useSurroundingDevice = () => useContext(Context);
