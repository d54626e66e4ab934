import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createLiveHome } from '../../core/family/liveHome';
import { createPanelRuntime } from '../../core/panel/panelRuntime';
import { panelText } from '../../i18n/panelText';
import { createDialogQueue } from '../../ui/dialogs/dialogQueue';
import { createPanelAdminActions, type PanelAdminActions } from './panelAdminActions';

let runtime = createPanelRuntime(createLiveHome());
let dialogs = createDialogQueue();
let blocks = 0;
let actions: PanelAdminActions;
let stop = () => {};

beforeEach(() => {
  runtime = createPanelRuntime(createLiveHome());
  runtime.publish({ enabled: true, status: 'ready', adminUnlocked: true });
  dialogs = createDialogQueue();
  blocks = 0;
  actions = createPanelAdminActions({
    runtime,
    protectedSubmit: async (action) => action(),
    acquireBlock() {
      blocks += 1;
      return () => (blocks -= 1);
    },
    ask: (title, message, buttons = []) =>
      dialogs.show({ title, message, buttons, cancelable: true }),
  });
  stop = actions.start();
});

const shown = () => dialogs.getSnapshot()[0]!;
const press = (index: number, dialog = shown()) => dialogs.press(dialog, dialog.buttons[index]!);
const quiet = { error: null, pending: false };

function slowWork() {
  let finish = (_value: string) => {};
  let fail = (_error: Error) => {};
  const work = new Promise<string>((resolve, reject) => {
    finish = resolve;
    fail = reject;
  });
  return { work: () => work, finish, fail };
}

/** Each of these takes the work from whoever began it. */
const INTERRUPTIONS: [string, () => void][] = [
  ['a lock', () => runtime.lock()],
  ['another policy', () => runtime.publish({ policyGeneration: 1 })],
  ['another session', () => runtime.publish({ sessionGeneration: 1 })],
  ['the background', () => runtime.publish({ foreground: false })],
  ['sleep', () => runtime.publish({ sleeping: true })],
  ['leaving the screen', () => stop()],
];

describe("the administrator's actions", () => {
  it('run one at a time', async () => {
    const { work, finish } = slowWork();
    const second = vi.fn();
    const first = actions.run(work);
    expect(actions.getSnapshot().pending).toBe(true);
    expect(await actions.run(second)).toMatchObject({ reason: 'administrator-busy' });
    expect(actions.confirm({ title: 'Restart', onAccept: second })).toBe(false);
    finish('done');
    expect(await first).toEqual({ ok: true, value: 'done' });

    expect(actions.confirm({ title: 'Restart', onAccept: second })).toBe(true);
    expect(await actions.run(second)).toMatchObject({ reason: 'administrator-busy' });
    expect(second).not.toHaveBeenCalled();
  });

  it.each([
    [new Error('disk full'), 'restartFailed', { type: 'PanelActionError' }],
    [new Error('PANEL_POLICY_DENIED'), 'denied', { reason: 'administrator' }],
    [Object.assign(new Error('no'), { code: 'PANEL_POLICY_DENIED' }), 'denied', {}],
  ] as const)('tell why they failed: %s', async (error, text, result) => {
    const { work, fail } = slowWork();
    const run = actions.run(work, 'restartFailed');
    fail(error);
    expect(await run).toMatchObject({ ok: false, ...result });
    expect(actions.getSnapshot()).toEqual({ error: panelText(text), pending: false });
    await actions.run(() => undefined);
    expect(actions.getSnapshot()).toEqual(quiet);
  });

  it.each(INTERRUPTIONS)('end without a word after %s', async (_, interrupt) => {
    const { work, fail } = slowWork();
    const run = actions.run(work);
    interrupt();
    expect(actions.getSnapshot()).toEqual(quiet);
    fail(new Error('too late'));
    expect(await run).toMatchObject({ reason: 'stale-owner' });
    expect(actions.getSnapshot()).toEqual(quiet);
  });

  it.each([['locked', { adminUnlocked: false }] as const, ['asleep', { sleeping: true }] as const])(
    'do not start on a panel that is %s',
    async (_, state) => {
      runtime.publish(state);
      const work = vi.fn();
      expect(await actions.run(work)).toMatchObject({ reason: 'administrator-or-lifetime' });
      expect(actions.confirm({ title: 'Restart', onAccept: work })).toBe(false);
      expect(work).not.toHaveBeenCalled();
      expect(dialogs.getSnapshot()).toEqual([]);
    },
  );
});

describe("the administrator's questions", () => {
  const onAccept = vi.fn();
  beforeEach(() => {
    onAccept.mockReset();
    actions.confirm({ title: 'Sign out', onAccept, destructive: true });
  });

  it('offer to cancel, then to accept, and keep the panel awake meanwhile', async () => {
    expect(shown()).toMatchObject({
      message: 'Sign out',
      buttons: [
        { text: panelText('cancel'), style: 'cancel' },
        { text: 'Sign out', style: 'destructive' },
      ],
    });
    expect([blocks, actions.getSnapshot().pending]).toEqual([1, true]);
    press(1);
    expect([blocks, onAccept.mock.calls.length]).toEqual([0, 1]);
    await vi.waitFor(() => expect(actions.getSnapshot()).toEqual(quiet));
  });

  it.each([['the button', () => press(0)] as const, ['back', () => dialogs.dismiss(shown())]])(
    'are cancelled by %s',
    (_, cancel) => {
      cancel();
      expect([blocks, onAccept.mock.calls.length]).toEqual([0, 0]);
      expect(actions.getSnapshot()).toEqual(quiet);
    },
  );

  it.each(INTERRUPTIONS)('go away with %s, and accept nothing any more', (_, interrupt) => {
    const dialog = shown();
    interrupt();
    expect([blocks, dialogs.getSnapshot()]).toEqual([0, []]);
    expect(actions.getSnapshot()).toEqual(quiet);
    dialog.buttons[1]?.onPress?.();
    expect(onAccept).not.toHaveBeenCalled();
  });
});
