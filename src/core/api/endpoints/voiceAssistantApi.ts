import { api } from '../client';
import type { ApiRequestOptions } from '../response';

/** Listening, thinking and answering take the service a while. */
export const VOICE_ASSISTANT_TIMEOUT_MS = 60_000;

export const voiceAssistantApi = {
  /** The form holds "family_id" and then "audio". */
  sendVoiceCommand: (form: FormData, options?: ApiRequestOptions) =>
    api.post('v1/assistant/command/', form, { ...options, timeout: VOICE_ASSISTANT_TIMEOUT_MS }),
};
