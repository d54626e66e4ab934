import { describe, expect, it, vi } from 'vitest';
import { createSubmissionGate } from './submissionGate';

describe('submission gate', () => {
  it('starts in a later turn and joins whoever comes meanwhile', async () => {
    const gate = createSubmissionGate<string>();
    const task = vi.fn(() => 'saved');
    const first = gate.run(task);
    expect(gate.run(() => 'dropped')).toBe(first);
    await Promise.resolve();
    expect(task).not.toHaveBeenCalled();
    expect(gate.isActive()).toBe(true);
    await expect(first.then((result) => [result, gate.isActive()])).resolves.toEqual([
      'saved',
      false,
    ]);
  });

  it('is free again after a task that throws at once', async () => {
    const gate = createSubmissionGate<string>();
    const failing = gate.run(() => {
      throw new Error('offline');
    });
    await expect(failing).rejects.toThrow('offline');
    await expect(gate.run(() => 'saved')).resolves.toBe('saved');
  });
});
