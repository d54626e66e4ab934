import { registerFirmwareGate } from '../../core/firmwareGate';
import { createFirmwarePolicy } from './policy/createFirmwarePolicy';

/** The one policy of the app. The HTTP client and the websocket ask it as well. */
export const firmwarePolicy = createFirmwarePolicy();

registerFirmwareGate(firmwarePolicy);
