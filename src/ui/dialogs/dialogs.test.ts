import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createStore } from '../../core/shapes/store';
import { createDialogQueue, type DialogButton } from './dialogQueue';
import { createFlash, responseMessage } from './flash';

vi.mock(import('../../platform/dataStore'));
vi.mock(import('../../platform/secureStore'));

describe('dialogs', () => {
  const accept = vi.fn();
  const cancel = vi.fn();
  const buttons: DialogButton[] = [
    { text: 'Accept', style: 'destructive', onPress: accept },
    { text: 'Cancel', style: 'cancel', onPress: cancel },
  ];
  beforeEach(() => vi.resetAllMocks());

  function ask(change = {}) {
    const queue = createDialogQueue();
    queue.show({ title: 'Delete?', buttons, cancelable: true, ...change });
    return { queue, dialog: queue.getSnapshot()[0]! };
  }

  it('answers once, however often it is pressed while it fades', () => {
    const { queue, dialog } = ask();
    accept.mockImplementation(() => expect(queue.getSnapshot()).toEqual([]));
    queue.press(dialog, buttons[0]!);
    queue.press(dialog, buttons[0]!);
    queue.dismiss(dialog);
    expect(accept).toHaveBeenCalledTimes(1);
    expect(cancel).not.toHaveBeenCalled();
  });

  it('takes a dismissal for the cancel button, or for the only one', () => {
    const { queue, dialog } = ask();
    queue.dismiss(dialog);
    expect(cancel).toHaveBeenCalledTimes(1);
    const notice = ask({ buttons: buttons.slice(0, 1) });
    notice.queue.dismiss(notice.dialog);
    expect(accept).toHaveBeenCalledTimes(1);
  });

  it('tells a caller who wants to know of the dismissal itself', () => {
    const onDismiss = vi.fn();
    const { queue, dialog } = ask({ onDismiss });
    queue.dismiss(dialog);
    expect([onDismiss, cancel].map((called) => called.mock.calls.length)).toEqual([1, 0]);
  });

  it('goes without an answer when it is withdrawn', () => {
    const queue = createDialogQueue();
    queue.show({ title: 'Delete?', buttons, cancelable: true })();
    expect(queue.getSnapshot()).toEqual([]);
    expect([accept, cancel].some((called) => called.mock.calls.length > 0)).toBe(false);
  });

  it('takes a question away with the screen that asked it, and leaves what was only told', () => {
    const queue = createDialogQueue();
    const open = new Set(['home', 'room']);
    const change = createStore(open);
    const end = queue.followScreens({
      current: () => [...open].at(-1),
      isOpen: (screen) => open.has(screen),
      subscribe: change.subscribe,
    });
    queue.show({ title: 'Delete the room?', buttons, cancelable: true });
    queue.show({ title: 'Not saved', buttons: buttons.slice(0, 1), cancelable: true });
    open.delete('room');
    queue.show({ title: 'Delete the home?', buttons, cancelable: true });
    change.publish(open);
    expect(queue.getSnapshot().map(({ title }) => title)).toEqual([
      'Not saved',
      'Delete the home?',
    ]);
    end();
    expect(queue.getSnapshot().map(({ title }) => title)).toEqual(['Not saved']);
    expect(cancel).not.toHaveBeenCalled();
  });

  it('stays open while nothing would hear of its dismissal', () => {
    const choices: DialogButton[] = [{ text: 'Red' }, { text: 'Green' }];
    for (const change of [{ cancelable: false }, { buttons: choices }]) {
      const { queue, dialog } = ask(change);
      queue.dismiss(dialog);
      expect(queue.getSnapshot()).toEqual([dialog]);
    }
  });
});

describe('flash messages', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const TEN_WORDS = 'The water heater of the guest room needs a service';
  const shown = (flash: ReturnType<typeof createFlash>) =>
    flash.getSnapshot().map(({ message }) => message);

  function say(...messages: string[]) {
    const flash = createFlash();
    messages.forEach((message) => flash.show({ message, type: 'info' }));
    return flash;
  }

  it('lets one be read after the other, and long ones for longer', () => {
    const flash = say('Saved', TEN_WORDS, 'Offline');
    vi.advanceTimersByTime(1799);
    expect(shown(flash)).toEqual(['Saved', TEN_WORDS, 'Offline']);
    vi.advanceTimersByTime(1);
    expect(shown(flash)).toEqual([TEN_WORDS, 'Offline']);
    vi.advanceTimersByTime(3900);
    expect(shown(flash)).toEqual([TEN_WORDS, 'Offline']);
    vi.advanceTimersByTime(100);
    expect(shown(flash)).toEqual(['Offline']);
    vi.advanceTimersByTime(1800);
    expect(shown(flash)).toEqual([]);
  });

  it('lets the answer to a press go before what nobody asked for', () => {
    const flash = createFlash();
    const warn = (message: string) => flash.show({ message, type: 'warning', canWait: true });
    ['Smoke', 'Water'].forEach(warn);
    flash.show({ message: 'Saved', type: 'success' });
    flash.show({ message: 'Sent', type: 'success' });
    warn('Frost');
    expect(shown(flash)).toEqual(['Saved', 'Sent', 'Smoke', 'Water', 'Frost']);
  });

  it('says the same once, for its full time', () => {
    const flash = say('Saved');
    vi.advanceTimersByTime(1700);
    flash.show({ message: 'Saved', type: 'info' });
    vi.advanceTimersByTime(1700);
    expect(shown(flash)).toEqual(['Saved']);
    vi.advanceTimersByTime(100);
    expect(shown(flash)).toEqual([]);
  });

  it('gives the next one its full time when one is dismissed', () => {
    const flash = say(TEN_WORDS, 'Saved');
    vi.advanceTimersByTime(1000);
    flash.dismiss(flash.getSnapshot()[0]!.id);
    vi.advanceTimersByTime(1799);
    expect(shown(flash)).toEqual(['Saved']);
    vi.advanceTimersByTime(1);
    expect(shown(flash)).toEqual([]);
  });

  it('keeps what is read and the newest of a flood', () => {
    const flash = say(...Array.from({ length: 40 }, (_, index) => `Message ${index}`));
    const messages = shown(flash);
    expect(messages).toHaveLength(10);
    expect(messages.slice(0, 3)).toEqual(['Message 0', 'Message 31', 'Message 32']);
    expect(messages.at(-1)).toBe('Message 39');
  });

  it('waits for whoever looks away', () => {
    const flash = say('Saved');
    vi.advanceTimersByTime(1000);
    flash.setWatched(false);
    vi.advanceTimersByTime(60_000);
    flash.setWatched(true);
    vi.advanceTimersByTime(1799);
    expect(shown(flash)).toEqual(['Saved']);
    vi.advanceTimersByTime(1);
    expect(shown(flash)).toEqual([]);
  });

  it('prefers the words of the service', () => {
    expect(responseMessage({ message: ' Done ' }, 'Changed')).toBe(' Done ');
    for (const data of [null, undefined, 'Done', {}, { message: '  ' }, { message: 5 }]) {
      expect(responseMessage(data, 'Changed')).toBe('Changed');
    }
  });
});
