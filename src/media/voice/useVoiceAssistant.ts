import { useEffect, useState } from 'react';
import { voiceAssistantApi } from '../../core/api/endpoints/voiceAssistantApi';
import type { ResourceId } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import { requestMicrophone, setAudioMode } from '../../platform/audioRecorder';
import { appendFile } from '../../platform/filePart';
import { beginVoice, useMusicAudio } from '../music/musicAudio';
import { createVoiceAssistant, type VoiceAssistant, type VoiceState } from './voiceAssistant';
import {
  createVoiceRecording,
  createVoiceReplyPlayback,
  discardVoiceRecording,
  releaseVoiceReplyPlayback,
} from './voiceFiles';
import { captureVoiceScope, watchVoiceScope } from './voiceScope';

/** The assistant for one home, for as long as its button is on the screen. */
export function useVoiceAssistant(familyPK: ResourceId): [VoiceState, VoiceAssistant] {
  const audio = useMusicAudio();
  const [assistant] = useState(() =>
    createVoiceAssistant({
      beginVoice,
      captureScope: () => captureVoiceScope(familyPK),
      watchScope: watchVoiceScope,
      microphone: {
        request: requestMicrophone,
        setMode: setAudioMode,
        record: createVoiceRecording,
        discard: discardVoiceRecording,
      },
      speaker: { load: createVoiceReplyPlayback, release: releaseVoiceReplyPlayback },
      async send(recording, options) {
        const form = new FormData();
        form.append('family_id', String(familyPK));
        await appendFile(form, 'audio', recording);
        return voiceAssistantApi.sendVoiceCommand(form, options);
      },
    }),
  );
  const state = useStore(assistant);
  const isVisible = state.phase !== 'idle';

  useEffect(() => assistant.start(), [assistant]);
  useEffect(() => {
    if (!isVisible) return undefined;
    const presentation = audio.registerPresentation();
    presentation.setVisible(true);
    return () => presentation.dispose();
  }, [audio, isVisible]);

  return [state, assistant];
}
