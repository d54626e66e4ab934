import { expect, it, vi } from 'vitest';
import { parseUserWebSocketMessage } from './protocol';
import { UserWebSocketSubscriptions } from './subscriptions';

it.each([
  ['{', 'invalid-json'],
  ['[1]', 'invalid-message'],
  ['5', 'invalid-message'],
  ['{"pk":1}', 'invalid-message'],
  ['{"command":"dance"}', 'unknown-command'],
  ['{"command":"error","code":{"a":1}}', 'unknown-command'],
  ['{"command":"new_state","registration":{}}', 'missing-entity'],
  ['{"command":"update_scene","state":1}', 'missing-entity'],
  ['{"command":"settings_update","pk":null}', 'missing-entity'],
  ['{"command":"new_state","registration":{"pk":1,"device":[]}}', 'invalid-message'],
  ['{"command":"new_state","registration":{"pk":1,"device":{"channels":7}}}', 'invalid-message'],
])('ignores %s: %s', (frame, reason) => {
  expect(parseUserWebSocketMessage(frame)).toEqual({ ok: false, reason });
});

it.each([
  ['{"command":"update_scene","pk":0,"state":2}', 0, 2],
  ['{"command":"error","code":"X"}', '*', { command: 'error', code: 'X' }],
  [
    '{"command":"firmware_update","pk":57,"state":10}',
    57,
    { command: 'firmware_update', pk: 57, state: '10' },
  ],
  [
    '{"command":"new_state","registration":{"pk":12345678901234567890}}',
    '12345678901234567890',
    { command: 'new_state', registration: { pk: '12345678901234567890' } },
  ],
])('reads %s', (frame, entityId, payload) => {
  expect(parseUserWebSocketMessage(frame)).toMatchObject({ ok: true, entityId, payload });
});

it('tells those who follow an entity, past a failure and without those who just came', () => {
  const failures = vi.fn();
  const subscriptions = new UserWebSocketSubscriptions(failures);
  const [late, heard, other] = [vi.fn(), vi.fn(), vi.fn()];
  subscriptions.subscribe('update_scene', 57, () => {
    subscriptions.subscribe('update_scene', 57, late);
    throw new Error('broken');
  });
  const stop = subscriptions.subscribe('update_scene', '57', heard);
  subscriptions.subscribe('update_scene', 58, other);
  subscriptions.subscribe('update_scene', undefined, other);
  expect(subscriptions.publish('update_scene', 57, 2)).toBe(3);
  expect(heard).toHaveBeenCalledWith(2);
  expect([late, other].some((listener) => listener.mock.calls.length)).toBe(false);
  expect(failures).toHaveBeenCalledOnce();
  subscriptions.clear();
  stop();
  expect(subscriptions.publish('update_scene', 57, 2)).toBe(0);
});
