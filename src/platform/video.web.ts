import type * as native from './video';

export { useVideoPlayer, VideoView } from 'expo-video';

/** Browsers know no RTSP, and send no password that stands in an address. */
export const playsAddress: typeof native.playsAddress = (address) =>
  /^https?:\/\/[^@/?#]+(?:[/?#]|$)/i.test(address);
