import { CANCELLED } from '../../core/api/http';
import type { ApiResponse } from '../../core/api/response';
import type { LiveHome } from '../../core/family/liveHome';
import type { panelRuntime } from '../../core/panel/panelRuntime';
import { createStore } from '../../core/shapes/store';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { i18n } from '../../i18n/i18n';
import type { Scene } from '../model/scene';
import { findSceneTargets } from '../model/sceneTargets';

/** Milliseconds for which the button rests, with the word that the request has arrived. */
const SENT_MS = 1200;
/** Milliseconds within which the devices of a scene report. */
const REPORTS_DUE = 5000;

type ScenePress = Pick<Scene, 'pk' | 'actions'>;

interface Services {
  socket: Pick<UserWebsocket, 'send' | 'hasArrived'>;
  home: Pick<LiveHome, 'getSnapshot' | 'confirmed'>;
  panel: Pick<typeof panelRuntime, 'getSnapshot' | 'capture'>;
  /** No device reported anything: the scene may be gone, or no longer be the user's to run. */
  onSilent: () => void;
}

/**
 * Asks the service to run a scene. It answers no such request, so a device is asked behind it: what that
 * one answers proves that the request has arrived. Never sent again by itself.
 */
export async function runScene(
  { pk, actions }: ScenePress,
  { socket, home, panel, onSilent }: Services,
): Promise<ApiResponse> {
  const channels = actions.map(({ channel }) => channel);
  const driven = () =>
    Object.values(findSceneTargets(home.getSnapshot().family, channels)).map(
      (target) => target?.registration,
    );
  // A wall panel sends nothing while it checks its home, which is soon over.
  if (panel.getSnapshot().validating) await home.confirmed();
  const before = driven();
  const { type } = await socket.send(
    { command: 'launch_scene', pk },
    { panelOwner: panel.capture() },
  );
  // Nothing leaves for a demo scene, and a wall panel refuses without a word.
  if (type === 'Mock' || type === 'PolicyDenied') return CANCELLED;
  if (type !== 'WS') return failure(i18n.t('scenes.manualRunUnavailable'));
  if (!(await socket.hasArrived())) return failure(i18n.t('scenes.manualRunUnanswered'));
  setTimeout(() => {
    const isAnyNews = driven().some((device, at) => device !== before[at]);
    if (!isAnyNews) onSilent();
  }, REPORTS_DUE);
  return { ok: true, data: null };
}

const failure = (error: string): ApiResponse => ({
  ok: false,
  status: null,
  problem: 'CONNECTION_ERROR',
  data: { error },
});

/** What became of the last press; null while the button waits for one. */
export type SceneRunStatus = 'requested' | 'sent' | null;

/** The button that runs a scene by hand. */
export function createSceneRun(request: (scene: Scene) => Promise<{ ok: boolean }>) {
  const store = createStore<SceneRunStatus>(null);
  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    async launchScene(this: void, scene: Scene): Promise<void> {
      if (store.getSnapshot()) return;
      store.publish('requested');
      const { ok } = await request(scene);
      store.publish(ok ? 'sent' : null);
      if (ok) setTimeout(() => store.publish(null), SENT_MS);
    },
  };
}
