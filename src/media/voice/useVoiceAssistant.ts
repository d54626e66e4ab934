import { useEffect } from 'react';
import { voiceAssistantApi } from '../../core/api/endpoints/voiceAssistantApi';
import { showNotice } from '../../core/notices';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { requestMicrophone, setAudioMode } from '../../platform/audioRecorder';
import { appendFile } from '../../platform/filePart';
import { hasDialogs } from '../../ui/dialogs/flash';
import { beginVoice, useMusicAudio } from '../music/musicAudio';
import { createVoiceAssistant, type VoiceAssistant, type VoiceState } from './voiceAssistant';
import {
  createVoiceRecording,
  createVoiceReplyPlayback,
  discardVoiceRecording,
  releaseVoiceReplyPlayback,
} from './voiceFiles';
import { captureVoiceScope, watchVoiceScope } from './voiceScope';
import { voiceReplyOf, voiceStatusPresentation } from './voiceStatus';

const assistant = createVoiceAssistant({
  beginVoice,
  captureScope: captureVoiceScope,
  watchScope: watchVoiceScope,
  microphone: {
    request: requestMicrophone,
    setMode: setAudioMode,
    record: createVoiceRecording,
    discard: discardVoiceRecording,
  },
  speaker: { load: createVoiceReplyPlayback, release: releaseVoiceReplyPlayback },
  async send(homePK, recording, options) {
    const form = new FormData();
    form.append('family_id', String(homePK));
    await appendFile(form, 'audio', recording);
    return voiceAssistantApi.sendVoiceCommand(form, options);
  },
  isCovered: hasDialogs,
  tell(result) {
    const { tone, labelKey } = voiceStatusPresentation(result.status);
    showNotice({
      type: tone === 'neutral' ? 'info' : tone,
      message: i18n.t(labelKey),
      description: [result.transcript, voiceReplyOf(result)].filter(Boolean).join('\n'),
    });
  },
});

/** For the button on the screen. */
export function useVoiceAssistant(): [VoiceState, VoiceAssistant] {
  const audio = useMusicAudio();
  const state = useStore(assistant);
  const isVisible = state.phase !== 'idle';

  useEffect(() => assistant.appear(), []);
  useEffect(() => {
    if (!isVisible) return undefined;
    const presentation = audio.registerPresentation();
    presentation.setVisible(true);
    return () => presentation.dispose();
  }, [audio, isVisible]);

  return [state, assistant];
}
