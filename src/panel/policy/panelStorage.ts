import { panelKey } from '../../core/panel/panelKey';
import type { PanelPolicy } from '../../core/panel/types';
import { storage } from '../../core/storage/storage';
import type { PanelPinRecord } from '../pin/pinRecord';

const POLICY = panelKey('policy');
const PIN = panelKey('pin');
/** Stands from the first change of the PIN on. */
const PRIVATE_PIN = panelKey('privatePin');

/** What a wall panel keeps of its administrator's choices. */
export const panelStorage = {
  readPolicy: (): Promise<unknown> => storage.data.get(POLICY),

  writePolicy: (policy: PanelPolicy): Promise<void> => storage.data.set(POLICY, policy),

  /** Android can lose what its secure store held: a private PIN must not give way to the preset one. */
  async readPIN(this: void): Promise<unknown> {
    if (!(await storage.data.get(PRIVATE_PIN))) return storage.secure.getOrDrop(PIN);
    const record = await storage.secure.get(PIN);
    if (record === null) throw new Error('PIN_STORAGE');
    return record;
  },

  async writePIN(this: void, record: PanelPinRecord): Promise<void> {
    if (!record.preset) await storage.data.set(PRIVATE_PIN, true);
    await storage.secure.set(PIN, record);
  },
};
