import { isPlainRecord } from '../core/model/records';
import type { ResourceId } from '../core/model/types';
import { storage } from '../core/storage/storage';
import type { DatapointPresentation, SceneAction, SceneDraft } from './model/sceneDraft';

type Presentations = Readonly<Partial<Record<string, DatapointPresentation>>>;

const UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;
const LARGEST_REVISION = 2 ** 32 - 1;

const keyOf = (scenePk: ResourceId) => `modbus_gateway_scene_presentation:${scenePk}`;
const entryOf = ({ channelPk, data }: SceneAction) => `${channelPk}:${String(data.datapoint_id)}`;

/** Null for what cannot name a datapoint. */
function readPresentation(value: unknown): DatapointPresentation | null {
  if (!isPlainRecord(value)) return null;
  const { datapoint_id: id, revision, title, widget, decimals } = value;
  if (typeof id !== 'string' || !UUID.test(id)) return null;
  if (!isWhole(revision) || revision < 0 || revision > LARGEST_REVISION) return null;
  if (typeof title !== 'string') return null;
  const text = (key: string) => {
    const entry = value[key];
    return typeof entry === 'string' ? entry : '';
  };
  return {
    datapoint_id: id,
    revision,
    title,
    group: text('group'),
    widget: typeof widget === 'string' ? widget : 'indicator',
    icon: text('icon'),
    color: text('color'),
    unit: text('unit'),
    decimals: isWhole(decimals) ? decimals : 0,
  };
}

const isWhole = (value: unknown): value is number => Number.isInteger(value);

/**
 * How the datapoints of gateways looked when someone made a scene with them. The service keeps only
 * their ids, so these copies stay on this phone, one record for each scene.
 */
export const scenePresentationStore = {
  async get(this: void, scenePk: ResourceId): Promise<Presentations> {
    const stored = await storage.data.get(keyOf(scenePk));
    const entries = Object.entries(isPlainRecord(stored) ? stored : {});
    return Object.fromEntries(
      entries.flatMap(([key, value]) => {
        const presentation = readPresentation(value);
        return presentation ? [[key, presentation]] : [];
      }),
    );
  },

  async replace(scenePk: ResourceId, actions: readonly SceneAction[]): Promise<void> {
    const shown = actions.filter(({ presentation }) => presentation);
    if (shown.length === 0) return storage.data.remove(keyOf(scenePk));
    const entries = shown.map((action) => [entryOf(action), action.presentation]);
    await storage.data.set(keyOf(scenePk), Object.fromEntries(entries));
  },

  /** The draft with the looks that its actions had. Another datapoint in the same place gets none. */
  async attach(scenePk: ResourceId, draft: SceneDraft): Promise<SceneDraft> {
    const stored = await scenePresentationStore.get(scenePk);
    const actions = draft.actions.map((action) => {
      const presentation = stored[entryOf(action)];
      const isSame = presentation?.datapoint_id === action.data.datapoint_id;
      return presentation && isSame ? { ...action, presentation } : action;
    });
    return { ...draft, actions };
  },

  remove: (scenePk: ResourceId): Promise<void> => storage.data.remove(keyOf(scenePk)),
};
