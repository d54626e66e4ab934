import { useContext, useEffect, useState } from 'react';
import { PanelIdleContext, usePanelIdleBlock } from '../../core/panel/panelContexts';
import { useStore } from '../../core/shapes/useStore';
import { createMusic } from './createMusic';
import { takeAudio } from './musicAudio';
import { offerMusic } from './music';

/** Plays the tablet's own music for the home that a wall panel shows. Another home needs another one. */
export function MusicHost() {
  const idle = useContext(PanelIdleContext);
  const [{ music, audio, start }] = useState(() => createMusic(idle));
  useEffect(() => {
    const stops = [start(), takeAudio(audio), offerMusic(music)];
    return () => stops.forEach((stop) => stop());
  }, [start, audio, music]);
  const isPlaying = useStore(
    music.playback,
    ({ phase, desiredPlaying, interrupted }) =>
      phase === 'playing' && desiredPlaying && !interrupted,
  );
  usePanelIdleBlock(isPlaying, 'music');
  return null;
}
