import { expect, it } from 'vitest';
import { audioFileForUri } from './audioFileForUri';
import { normalizeVoiceCommandResponse } from './voiceStatus';

it('reads an answer, whatever space and prefixes are around its texts', () => {
  const audio = 'data:audio/mpeg;base64,SUQz';
  const body = { status: ' SUCCESS ', transcript: '  ', reply_text: 7, reply_audio_base64: audio };
  expect(normalizeVoiceCommandResponse(body)).toEqual({
    status: 'SUCCESS',
    transcript: null,
    replyText: null,
    replyAudioBase64: 'SUQz',
  });
});

it.each([[{ status: 'success' }], [{ status: 'RATE_LIMITED' }], [{}], [['SUCCESS']], ['SUCCESS']])(
  'takes %j for no answer',
  (body) => expect(normalizeVoiceCommandResponse(body)).toBeNull(),
);

it.each([
  ['blob:http://localhost/4f', 'audio/webm;codecs=opus', 'webm', 'audio/webm'],
  ['file:///cache/rec.wav', 'audio/mp4', 'm4a', 'audio/mp4'],
  ['file:///cache/rec.WAV?v=1.2', undefined, 'wav', 'audio/wav'],
  ['file:///cache/rec.ogg', undefined, 'm4a', 'audio/mp4'],
  ['recording', undefined, 'm4a', 'audio/mp4'],
])('sends %s of the type %s as .%s', (uri, mimeType, extension, type) =>
  expect(audioFileForUri(uri, mimeType)).toEqual({ name: `voice-command.${extension}`, type }),
);
