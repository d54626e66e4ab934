import { isAccessRefused } from '../../core/api/http';
import type { ApiResponse } from '../../core/api/response';
import { isPlainRecord } from '../../core/model/records';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import type { Theme } from '../../theme/palettes';
import type { IconName } from '../../ui/text/AppIcon';

/** What the service can answer. */
export const VOICE_ASSISTANT_STATUS = Object.freeze({
  SUCCESS: 'SUCCESS',
  PARTIAL_SUCCESS: 'PARTIAL_SUCCESS',
  NO_ACTION: 'NO_ACTION',
  EXECUTION_FAILED: 'EXECUTION_FAILED',
  ASR_FAILED: 'ASR_FAILED',
  SERVICE_UNAVAILABLE: 'SERVICE_UNAVAILABLE',
  LLM_INVALID_RESPONSE: 'LLM_INVALID_RESPONSE',
});

/** What the app says when it has no valid answer. */
export const LOCAL_VOICE_ASSISTANT_STATUS = Object.freeze({
  PERMISSION_DENIED: 'PERMISSION_DENIED',
  RECORDING_FAILED: 'RECORDING_FAILED',
  RATE_LIMITED: 'RATE_LIMITED',
  ACCESS_REFUSED: 'ACCESS_REFUSED',
  NETWORK_ERROR: 'NETWORK_ERROR',
  REQUEST_TIMEOUT: 'REQUEST_TIMEOUT',
  INVALID_RESPONSE: 'INVALID_RESPONSE',
});

type ServiceStatus = keyof typeof VOICE_ASSISTANT_STATUS;
export type LocalVoiceStatus = keyof typeof LOCAL_VOICE_ASSISTANT_STATUS;
type VoiceStatus = ServiceStatus | LocalVoiceStatus;

export interface VoiceCommandResult {
  status: VoiceStatus;
  /** What the service heard. */
  transcript: string | null;
  replyText: string | null;
  /** The spoken answer, an MP3. */
  replyAudioBase64: string | null;
}

/** Null unless it is an answer of the service, its status exact to the capitals. */
export function normalizeVoiceCommandResponse(body: unknown): VoiceCommandResult | null {
  if (!isPlainRecord(body)) return null;
  const textOf = (key: string) => {
    const value = body[key];
    return (typeof value === 'string' && value.trim()) || null;
  };
  const status = textOf('status');
  if (!isServiceStatus(status)) return null;
  return {
    status,
    transcript: textOf('transcript'),
    replyText: textOf('reply_text'),
    replyAudioBase64: withoutDataPrefix(textOf('reply_audio_base64') ?? '') || null,
  };
}

/** The outcome of a request as people are told of it. */
export function voiceResultOf(reply: ApiResponse): VoiceCommandResult {
  if (reply.ok) return normalizeVoiceCommandResponse(reply.data) ?? localResult('INVALID_RESPONSE');
  if (reply.status === 429) return localResult('RATE_LIMITED');
  if (isAccessRefused(reply)) return localResult('ACCESS_REFUSED');
  return localResult(reply.problem === 'TIMEOUT_ERROR' ? 'REQUEST_TIMEOUT' : 'NETWORK_ERROR');
}

export const localResult = (status: LocalVoiceStatus): VoiceCommandResult => ({
  status,
  transcript: null,
  replyText: null,
  replyAudioBase64: null,
});

const isServiceStatus = (status: string | null): status is ServiceStatus =>
  status !== null && Object.hasOwn(VOICE_ASSISTANT_STATUS, status);

/** `data:audio/mpeg;base64,…` becomes what follows the comma. */
function withoutDataPrefix(base64: string): string {
  const mark = 'base64,';
  const at = base64.indexOf(mark);
  return at < 0 ? base64 : base64.slice(at + mark.length);
}

type VoiceTone = 'success' | 'warning' | 'danger' | 'neutral';

interface VoiceStatusPresentation {
  tone: VoiceTone;
  /** An icon of the MaterialCommunityIcons. */
  icon: IconName;
  labelKey: PlainTextKey;
  /** Stands in for the answer that the service did not give. */
  messageKey?: PlainTextKey;
}

const PRESENTATIONS: Readonly<Record<VoiceStatus, VoiceStatusPresentation>> = {
  SUCCESS: { tone: 'success', icon: 'check-circle', labelKey: 'home.voice.statusSuccess' },
  PARTIAL_SUCCESS: {
    tone: 'warning',
    icon: 'alert-circle',
    labelKey: 'home.voice.statusPartialSuccess',
  },
  NO_ACTION: {
    tone: 'neutral',
    icon: 'message-text-outline',
    labelKey: 'home.voice.statusNoAction',
  },
  EXECUTION_FAILED: {
    tone: 'danger',
    icon: 'close-circle',
    labelKey: 'home.voice.statusExecutionFailed',
  },
  ASR_FAILED: { tone: 'warning', icon: 'microphone-off', labelKey: 'home.voice.statusAsrFailed' },
  SERVICE_UNAVAILABLE: {
    tone: 'danger',
    icon: 'cloud-alert',
    labelKey: 'home.voice.statusServiceUnavailable',
  },
  LLM_INVALID_RESPONSE: {
    tone: 'danger',
    icon: 'alert-octagon',
    labelKey: 'home.voice.statusInvalidAssistantResponse',
  },
  PERMISSION_DENIED: {
    tone: 'danger',
    icon: 'microphone-off',
    labelKey: 'home.voice.statusPermissionDenied',
    messageKey: 'home.voice.permissionMessage',
  },
  RECORDING_FAILED: {
    tone: 'danger',
    icon: 'microphone-off',
    labelKey: 'home.voice.statusRecordingFailed',
    messageKey: 'home.voice.recordingErrorMessage',
  },
  RATE_LIMITED: {
    tone: 'warning',
    icon: 'timer-sand',
    labelKey: 'home.voice.statusRateLimited',
    messageKey: 'home.voice.rateLimitMessage',
  },
  ACCESS_REFUSED: {
    tone: 'danger',
    icon: 'lock-outline',
    labelKey: 'requestState.permissionTitle',
    messageKey: 'home.commandNoAccess',
  },
  NETWORK_ERROR: {
    tone: 'danger',
    icon: 'wifi-alert',
    labelKey: 'home.voice.statusNetworkError',
    messageKey: 'home.voice.networkErrorMessage',
  },
  REQUEST_TIMEOUT: {
    tone: 'danger',
    icon: 'timer-alert-outline',
    labelKey: 'home.voice.statusRequestTimeout',
    messageKey: 'home.voice.timeoutMessage',
  },
  INVALID_RESPONSE: {
    tone: 'danger',
    icon: 'alert-octagon',
    labelKey: 'home.voice.statusInvalidResponse',
    messageKey: 'home.voice.invalidResponseMessage',
  },
};

export const voiceStatusPresentation = (status: VoiceStatus): VoiceStatusPresentation =>
  PRESENTATIONS[status];

/** The answer in words. */
export function voiceReplyOf({ status, replyText }: VoiceCommandResult): string | null {
  const { messageKey } = PRESENTATIONS[status];
  return messageKey ? i18n.t(messageKey) : replyText;
}

export const voiceToneColor = (tone: VoiceTone, theme: Readonly<Theme>): string =>
  tone === 'neutral' ? theme.accent : theme[tone];
