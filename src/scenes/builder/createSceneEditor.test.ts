import { describe, expect, it } from 'vitest';
import { deviceKindOf } from '../../core/model/deviceKinds';
import type { PlainRecord } from '../../core/model/types';
import { createTarget } from '../fakeTarget';
import { EMPTY_DRAFT, type SceneDraft } from '../model/sceneDraft';
import { createSceneEditor, isDirty } from './createSceneEditor';

const morning = { repeat: 2, time: '2026-05-01T08:00:00+03:30' };

function start(initial: Partial<SceneDraft> = {}) {
  const editor = createSceneEditor({ ...EMPTY_DRAFT, ...initial });
  const draft = () => editor.getSnapshot().draft;
  return {
    editor,
    draft,
    dirty: () => isDirty(editor.getSnapshot()),
    /** Sets one output of a device; the second is edited when a place in the list is given. */
    act(type: number, index: number, value: number, data: PlainRecord = {}, edited?: number) {
      const { registration, channel } = createTarget(type, { index });
      const editing = edited === undefined ? null : draft().actions[edited]!;
      editor.open({ kind: 'deviceEditor', slot: 'actions', device: registration.pk, editing });
      return editor.submitAction({ channel, value, data }, deviceKindOf(registration));
    },
    actions: () => draft().actions.map(({ channelPk, value }) => `${channelPk}=${value}`),
  };
}

describe('an action', () => {
  it('takes the place of the one that drove the same output, and says so', () => {
    const { act, actions, draft } = start();
    expect([act(2, 0, 1), act(2, 1, 1)]).toEqual([false, false]);
    const [first] = draft().actions;
    expect(act(2, 0, 0)).toBe(true);
    expect(actions()).toEqual(['100=0', '101=1']);
    expect(draft().actions[0]?.id).toBe(first?.id);
  });

  it('that is edited keeps its place, and pushes out the other one for its new output', () => {
    const { act, actions } = start();
    act(3, 0, 1);
    act(3, 1, 1);
    act(3, 2, 1);
    expect(act(3, 2, 0, {}, 0)).toBe(false);
    expect(actions()).toEqual(['102=0', '101=1']);
  });

  it('leaves alone what an older app has stored for the same output', () => {
    const stored = [1, 0].map((value) => ({ id: `${value}`, channelPk: 100, value, data: {} }));
    const { act, actions, dirty } = start({ actions: stored });
    act(2, 0, 1, {}, 0);
    expect([actions(), dirty()]).toEqual([['100=1', '100=0'], false]);
  });

  it('of a remote or for another light of a hotel room stands beside the others', () => {
    const { act, actions } = start();
    expect([act(11, 0, 0, { channel: 1 }), act(11, 0, 0, { channel: 1 })]).toEqual([false, false]);
    const hotel = start();
    const replaced = [{ switch_ch1: 1 }, { switch_ch2: 1 }, { switch_ch1: 0 }].map((data) =>
      hotel.act(25, 0, 0, data),
    );
    expect(replaced).toEqual([false, false, true]);
    expect([actions().length, hotel.actions().length]).toEqual([2, 2]);
  });
});

it('is added once, however often its button is pressed', () => {
  const { editor, draft } = start();
  editor.open({ kind: 'time', editing: null });
  editor.submitTime(morning);
  editor.submitTime(morning);
  expect(draft().triggers).toHaveLength(1);
});

describe('unsaved work', () => {
  it('is none once a change was taken back or saved', () => {
    const { editor, dirty, draft } = start({ name: 'Old' });
    editor.edit({ name: 'New' });
    expect(dirty()).toBe(true);
    editor.edit({ name: 'Old' });
    expect(dirty()).toBe(false);
    editor.open({ kind: 'time', editing: null });
    editor.submitTime(morning);
    expect(dirty()).toBe(true);
    editor.markSaved();
    expect(dirty()).toBe(false);
    editor.remove('triggers', draft().triggers[0]!.id);
    expect([dirty(), draft().triggers]).toEqual([true, []]);
  });
});

describe('the automatic run', () => {
  it('follows whoever switched it while the scene was edited', () => {
    const { editor, draft, dirty } = start({ active: true });
    editor.edit({ name: 'New' });
    editor.followActive(false);
    expect(draft()).toMatchObject({ name: 'New', active: false });
    editor.edit({ name: '' });
    expect(dirty()).toBe(false);
  });

  it('ends with the first trigger when that is taken away again', () => {
    const { editor, draft, dirty } = start({ active: false });
    editor.open({ kind: 'time', editing: null });
    editor.submitTime(morning);
    editor.remove('triggers', draft().triggers[0]!.id);
    expect([draft().active, dirty()]).toEqual([false, false]);
  });

  it.each([
    ['begins with the first trigger of a scene that ran by hand', { active: false }, false, true],
    ['stays off when someone switched it off before', { active: true }, true, false],
  ])('%s', (_what, initial, switchOff, expected) => {
    const { editor, draft } = start(initial);
    if (switchOff) editor.edit({ active: false });
    editor.open({ kind: 'time', editing: null });
    editor.submitTime(morning);
    expect(draft().active).toBe(expected);
  });
});
