import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useVideoPlayer, VideoView } from '../../platform/video';
import { bindCameraPlayback } from './bindCameraPlayback';
import type { CameraPlaybackController } from './createCameraPlaybackController';

interface Props {
  uri: string;
  controller: CameraPlaybackController;
  generation: number;
  height: number;
}

/** The moving picture alone. */
export function Stream({ uri, controller, generation, height }: Props) {
  const player = useVideoPlayer(null);
  useEffect(
    () => bindCameraPlayback(player, { uri, controller, generation }),
    [player, uri, controller, generation],
  );
  return (
    <View style={{ width: '100%', height }}>
      {/* Every value stays the same at each drawing, or a browser would open the stream anew. */}
      <VideoView
        player={player}
        style={styles.picture}
        contentFit="contain"
        nativeControls={false}
        fullscreenOptions={FULLSCREEN}
        allowsPictureInPicture={false}
      />
    </View>
  );
}

const FULLSCREEN = { enable: false };

const styles = StyleSheet.create({ picture: { width: '100%', height: '100%' } });
