import { registerFirmwareGate } from '../../core/firmwareGate';
import { storage } from '../../core/storage/storage';
import { createFirmwarePolicy } from './policy/createFirmwarePolicy';
import { createStartedUpdates } from './policy/startedUpdates';

/** The one policy of the app. The HTTP client and the websocket ask it as well. */
export const firmwarePolicy = createFirmwarePolicy(createStartedUpdates(storage.data));

registerFirmwareGate(firmwarePolicy);
