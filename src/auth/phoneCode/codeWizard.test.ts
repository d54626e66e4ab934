/*
 * Drives the wizard without any screen, with plain functions in place of the service. Each test
 * walks through sending and verifying and then compares the step and the form data in the
 * snapshot. The later tests change the order of events: going back, sending again, resuming, and
 * answers that come after somebody moved.
 */
import { describe, expect, it } from 'vitest';
import type { ApiReply } from '../../core/api/apiBinding';
import { createCodeWizard, type SentCode } from './codeWizard';

/**
 * Requests carry the pk as their country, here 2; the dialling code stays in the form data.
 */
const iran = { pk: 2, name: 'Iran', code: '+98' };
const britain = { pk: 1, name: 'United Kingdom', code: '+44' };
const yes = async (): Promise<ApiReply> => ({ ok: true, data: {} });
const no = async (): Promise<ApiReply> => ({
  ok: false,
  problem: 'CLIENT_ERROR',
  data: { error: 'The code is not correct.' },
});

/**
 * A wizard at step 2 that holds the code 123456, where the tests of going back begin.
 */
async function verified() {
  const wizard = createCodeWizard(1);
  await wizard.sendCode(yes, { phoneNumber: '9123456789', country: iran });
  await wizard.verifyCode(yes, '123456');
  return wizard;
}

describe('the way over a code by SMS', () => {
  it('goes on with what the service confirmed, and only then', async () => {
    const wizard = createCodeWizard(1);
    const asked: unknown[] = [];
    // Notes the body before it answers, so refused requests are recorded too.
    const send = (answer: typeof yes) => async (body: object) => {
      asked.push(body);
      return answer();
    };
    const to = { phoneNumber: '9123456789', country: iran };
    const code = { phone_number: '9123456789', country: 2, reason: 1 };

    await wizard.sendCode(send(no), to);
    // A refused send stores nothing, not even the number that was typed.
    expect(wizard.getSnapshot()).toEqual({ step: 0, formData: {} });
    await wizard.sendCode(send(yes), to);
    await wizard.verifyCode(send(no), '111111');
    expect(wizard.getSnapshot().step).toBe(1);
    await wizard.verifyCode(send(yes), '123456');
    // The first body belongs to the refused send and is cut off. The three left are the accepted
    // send and both checks, which repeat the number, country and reason from the form data.
    expect(asked.slice(1)).toEqual([
      code,
      { ...code, code: '111111' },
      { ...code, code: '123456' },
    ]);
    expect(wizard.getSnapshot()).toEqual({
      step: 2,
      formData: { ...to, reason: 1, code: '123456', sentAt: expect.any(Number) },
    });
  });

  it('forgets a verified code when another one is sent, to a new number or to the same', async () => {
    const moved = await verified();
    moved.previousStep();
    // Going back alone keeps the code; it is the accepted send from step 0 that voids it.
    expect(moved.getSnapshot().formData.code).toBe('123456');
    moved.previousStep();
    await moved.sendCode(yes, { phoneNumber: '7700900200', country: britain });
    expect(moved.getSnapshot()).toMatchObject({
      step: 1,
      formData: { phoneNumber: '7700900200', country: britain, code: undefined },
    });

    const again = await verified();
    again.previousStep();
    // A refused resend leaves the older code valid, an accepted one clears it.
    await again.resendCode(no);
    expect(again.getSnapshot().formData.code).toBe('123456');
    await again.resendCode(yes);
    expect(again.getSnapshot()).toMatchObject({ step: 1, formData: { code: undefined } });
  });

  it('goes on with a code that was sent before the app was ended, unless another is on its way', async () => {
    const sent: SentCode[] = [];
    const wizard = createCodeWizard(1, (code) => sent.push(code));
    await wizard.sendCode(yes, { phoneNumber: '9123456789', country: iran });
    await wizard.resendCode(yes);
    // Sending and resending both report to the callback, so the second entry is the newer code.
    expect(sent).toHaveLength(2);

    const next = createCodeWizard(1);
    next.resume(sent[1]!);
    expect(next.getSnapshot()).toEqual({ step: 1, formData: sent[1] });
    await wizard.verifyCode(yes, '123456');
    // This wizard has a sending time already, so resuming returns at once and step 2 stays. The
    // fresh one above had none and moved to step 1.
    wizard.resume(sent[0]!);
    expect(wizard.getSnapshot()).toMatchObject({ step: 2, formData: { code: '123456' } });
  });

  it('leaves people where they went while an answer was on its way', async () => {
    const wizard = createCodeWizard(3);
    await wizard.sendCode(yes, { phoneNumber: '9123456789', country: iran });
    let answer = (_: ApiReply) => {};
    // The promise hands over its resolver at once, so the answer can be given at a chosen moment.
    const late = wizard.verifyCode(() => new Promise((resolve) => (answer = resolve)), '123456');
    // Going back starts a new visit. The late answer belongs to the old one and is dropped;
    // otherwise it would confirm 123456 for the British number.
    wizard.previousStep();
    await wizard.sendCode(yes, { phoneNumber: '7700900200', country: britain });
    answer({ ok: true, data: {} });
    await late;
    expect(wizard.getSnapshot()).toMatchObject({ step: 1, formData: { code: undefined } });

    // The other way round: verifying moves on while the resend is pending, so its late success
    // must not void 654321.
    const resent = wizard.resendCode(() => new Promise((resolve) => (answer = resolve)));
    await wizard.verifyCode(yes, '654321');
    answer({ ok: true, data: {} });
    await resent;
    expect(wizard.getSnapshot()).toMatchObject({ step: 2, formData: { code: '654321' } });
  });
});
