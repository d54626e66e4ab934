import { createStore } from '../../core/shapes/store';
import type { VoiceView } from './musicAudio';

/** Whether the voice assistant is on the screen, in any of the places that show it. */
export function createVoiceViews() {
  const store = createStore(false);
  const shown = new Set<object>();

  function publish(): void {
    if (store.getSnapshot() !== shown.size > 0) store.publish(shown.size > 0);
  }

  return {
    visible: store,
    register: (): VoiceView => {
      const own = {};
      let isOver = false;
      function setVisible(isVisible: boolean): void {
        if (isVisible && !isOver) shown.add(own);
        else shown.delete(own);
        publish();
      }
      return {
        setVisible,
        dispose() {
          isOver = true;
          setVisible(false);
        },
      };
    },
  };
}
