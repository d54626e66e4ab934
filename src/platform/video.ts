export { useVideoPlayer, VideoView } from 'expo-video';

/** Whether this platform plays what is found at such an address at all. */
export const playsAddress = (_address: string): boolean => true;
