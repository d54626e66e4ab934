import type { DeviceKind } from '../../core/model/deviceKinds';
import type { ResourceId } from '../../core/model/types';
import { createStore } from '../../core/shapes/store';
import type { ActionSubmission, ConditionSubmission } from '../editors/sceneForm';
import type { Scene } from '../model/scene';
import {
  actionTargetKey,
  type DeviceTrigger,
  EMPTY_DRAFT,
  fromScene,
  type SceneAction,
  type SceneDraft,
  sceneDraftFingerprint,
  type SceneTrigger,
  stableText,
  type TimeTrigger,
  TRIGGER_KIND,
  uid,
} from '../model/sceneDraft';

/** What stands open over the builder. Its id is new at each opening: forms begin afresh. */
export type OpenSheet = SceneSheet & { readonly id: string };
export type SceneSheet =
  | { kind: 'triggerType' }
  | { kind: 'time'; editing: TimeTrigger | null }
  | { kind: 'deviceList'; slot: Slot }
  | { kind: 'deviceEditor'; slot: 'triggers'; device: ResourceId; editing: DeviceTrigger | null }
  | { kind: 'deviceEditor'; slot: 'actions'; device: ResourceId; editing: SceneAction | null };
export type Slot = 'triggers' | 'actions';

export interface SceneEditorState {
  readonly draft: SceneDraft;
  /** The scene as it was last saved: the draft differs from this while it holds unsaved work. */
  readonly saved: SceneDraft;
  /** The service's own record; null until the service has the scene. */
  readonly scene: Scene | null;
  readonly sheet: OpenSheet | null;
}

export const isDirty = ({ draft, saved }: SceneEditorState): boolean =>
  sceneDraftFingerprint(draft) !== sceneDraftFingerprint(saved);

const PARTS = ['name', 'description', 'active', 'triggers', 'actions'] as const;
type Part = (typeof PARTS)[number];
/** Where two people changed the same list, they are asked: nobody would notice a lost action. */
const LISTS: ReadonlySet<Part> = new Set(['triggers', 'actions']);

/** The action as this phone knows it, with the looks of its datapoint. */
const known = (listed: SceneAction, { actions }: SceneDraft): SceneAction =>
  actions.find(
    ({ presentation: _, ...own }) =>
      stableText({ ...own, id: '' }) === stableText({ ...listed, id: '' }),
  ) ?? listed;

const isSameIn = (part: Part, one: SceneDraft, other: SceneDraft) =>
  sceneDraftFingerprint({ ...one, [part]: other[part] }) === sceneDraftFingerprint(one);

/** One scene while it is edited, and the sheets with which that is done. */
export function createSceneEditor(initial: SceneDraft, scene: Scene | null = null) {
  const store = createStore<SceneEditorState>({
    draft: initial,
    saved: initial,
    scene,
    sheet: null,
  });
  const change = (fields: Partial<SceneEditorState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  const edit = (fields: Partial<SceneDraft>) =>
    change({ draft: { ...store.getSnapshot().draft, ...fields } });

  const close = () => change({ sheet: null });

  /** Null once its sheet has closed: a second press on the same button accepts nothing more. */
  function accepting<Kind extends SceneSheet['kind']>(kind: Kind) {
    const { sheet } = store.getSnapshot();
    const isOpen = (open: OpenSheet): open is Extract<OpenSheet, { kind: Kind }> =>
      open.kind === kind;
    if (!sheet || !isOpen(sheet)) return null;
    close();
    return sheet;
  }

  /**
   * A scene that ran only by hand begins to run by itself with its first trigger, and no longer does
   * when that is taken away again.
   */
  function putTrigger(next: SceneTrigger, editing: SceneTrigger | null): void {
    const { draft, saved } = store.getSnapshot();
    const { triggers, active } = draft;
    const isFirst = triggers.length === 0 && saved.triggers.length === 0;
    const wasSwitched = active !== saved.active;
    edit({ triggers: put(triggers, next, editing), active: active || (isFirst && !wasSwitched) });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    edit: (fields: Pick<Partial<SceneDraft>, 'name' | 'description' | 'active'>) => edit(fields),
    open: (sheet: SceneSheet) => change({ sheet: { ...sheet, id: uid() } }),
    close,

    remove(slot: Slot, id: string): void {
      const { draft, saved } = store.getSnapshot();
      const { triggers, actions } = draft;
      const isOther = (element: { id: string }) => element.id !== id;
      if (slot === 'actions') return edit({ actions: actions.filter(isOther) });
      const left = triggers.filter(isOther);
      const isAsSaved = left.length === 0 && saved.triggers.length === 0;
      edit({ triggers: left, ...(isAsSaved && { active: saved.active }) });
    },

    submitTime(fields: Pick<TimeTrigger, 'repeat' | 'time'>): void {
      const sheet = accepting('time');
      if (sheet) putTrigger({ id: uid(), kind: TRIGGER_KIND.TIME, ...fields }, sheet.editing);
    },

    submitCondition({ channel, condition }: ConditionSubmission): void {
      const sheet = accepting('deviceEditor');
      if (sheet?.slot !== 'triggers') return;
      const next = { id: uid(), kind: TRIGGER_KIND.DEVICE_STATE, channelPk: channel.pk, condition };
      putTrigger(next, sheet.editing);
    },

    /** True when the new action took the place of another one for the same output. */
    submitAction(
      { channel, value = null, data = {}, presentation }: ActionSubmission,
      kind: Pick<DeviceKind, 'keys'>,
    ): boolean {
      const sheet = accepting('deviceEditor');
      if (sheet?.slot !== 'actions') return false;
      const { editing } = sheet;
      const { actions } = store.getSnapshot().draft;
      const next: SceneAction = { id: uid(), channelPk: channel.pk, value, data, presentation };
      const key = actionTargetKey(next, kind);
      // Older apps have stored several for one output: who only looks at one of them loses none.
      const stays = editing !== null && actionTargetKey(editing, kind) === key;
      const clash =
        key === null || stays
          ? undefined
          : actions.find((other) => actionTargetKey(other, kind) === key);
      const others = editing ? actions.filter((other) => other !== clash) : actions;
      edit({ actions: put(others, next, editing ?? clash ?? null) });
      return !editing && clash !== undefined;
    },

    /** From now on the service has this record, and saving changes it. */
    takeStored: (stored: Scene) => change({ scene: stored }),
    /** Somebody deleted it: what was entered is a new scene now, of which nothing is saved. */
    forgetStored: () => change({ scene: null, saved: EMPTY_DRAFT }),
    markSaved: () => change({ saved: store.getSnapshot().draft }),

    /** Shows another version of the scene in place of what was entered. */
    show: (draft: SceneDraft) => change({ draft }),

    /**
     * Takes over what others made of the scene since it was opened, wherever nothing was touched here.
     * False when they changed the very triggers or actions that were changed here as well: then the
     * editor stays with the record that it began with.
     */
    follow(now: Scene): boolean {
      const { draft, saved, scene } = store.getSnapshot();
      const [was, listed] = [fromScene(scene ?? now), fromScene(now)];
      const theirs = { ...listed, actions: listed.actions.map((action) => known(action, draft)) };
      const news = PARTS.filter((part) => !isSameIn(part, was, listed));
      const untouched = news.filter((part) => isSameIn(part, draft, saved));
      const taken = Object.fromEntries(untouched.map((part) => [part, theirs[part]]));
      const isFree = news.every(
        (part) => untouched.includes(part) || !LISTS.has(part) || isSameIn(part, draft, theirs),
      );
      change({
        draft: { ...draft, ...taken },
        saved: { ...saved, ...taken },
        scene: isFree ? now : scene,
      });
      return isFree;
    },

    /** Someone else switched the automatic run: what is saved next must not switch it back. */
    followActive(active: boolean): void {
      const { draft, saved } = store.getSnapshot();
      if (saved.active === active) return;
      change({ draft: { ...draft, active }, saved: { ...saved, active } });
    },
  };
}

export type SceneEditor = ReturnType<typeof createSceneEditor>;

/** Puts an element in the place of the edited one, under its id; a new one goes to the end. */
const put = <Element extends { id: string }>(
  list: readonly Element[],
  next: Element,
  edited: Element | null,
): Element[] =>
  edited
    ? list.map((element) => (element.id === edited.id ? { ...next, id: edited.id } : element))
    : [...list, next];
