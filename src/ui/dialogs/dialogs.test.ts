import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createDialogQueue, type DialogButton } from './dialogQueue';
import { createFlash, responseMessage } from './flash';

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

  it('gives a new message its full time', () => {
    const flash = createFlash();
    flash.show({ message: 'first', type: 'success' });
    vi.advanceTimersByTime(1700);
    flash.show({ message: 'second', type: 'danger' });
    vi.advanceTimersByTime(1700);
    expect(flash.getSnapshot()?.message).toBe('second');
    vi.advanceTimersByTime(100);
    expect(flash.getSnapshot()).toBeNull();
  });

  it('prefers the words of the service', () => {
    expect(responseMessage({ message: ' Done ' }, 'Changed')).toBe(' Done ');
    for (const data of [null, undefined, 'Done', {}, { message: '  ' }, { message: 5 }]) {
      expect(responseMessage(data, 'Changed')).toBe('Changed');
    }
  });
});
