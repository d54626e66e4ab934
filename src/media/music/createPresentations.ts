import { createStore } from '../../core/shapes/store';
import type { VoicePresentation } from './musicAudio';

/** Whether any of the registered presentations is visible. */
export function createPresentations() {
  const store = createStore(false);
  const shown = new Set<object>();

  function publish(): void {
    if (store.getSnapshot() !== shown.size > 0) store.publish(shown.size > 0);
  }

  return {
    visible: store,
    register: (): VoicePresentation => {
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
