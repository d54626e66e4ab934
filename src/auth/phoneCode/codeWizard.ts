import type { ApiReply } from '../../core/api/apiBinding';
import type { CodeReason, CodeRequestBody } from '../../core/api/endpoints/codeApi';
import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import type { Country } from '../../ui/form/country';

interface PhoneNumber {
  phoneNumber: string;
  country: Country;
}

/** A code on its way by SMS. */
export interface SentCode extends PhoneNumber {
  reason: CodeReason;
  /** When it was sent, in milliseconds of the clock: people wait for it outside the app. */
  sentAt: number;
}

/** What the steps have confirmed so far. */
export interface WizardData extends Partial<SentCode> {
  /** The last code that the service found right. */
  code?: string;
  /** What stood in the last step when somebody went back from it. */
  typed?: Readonly<Record<string, string>>;
}

/** Phone number, code by SMS, and what the code was for. */
export type WizardStep = 0 | 1 | 2;

interface WizardState {
  step: WizardStep;
  formData: WizardData;
}

export type SendCode = (body: CodeRequestBody) => Promise<ApiReply>;
export type VerifyCode = (body: CodeRequestBody & { code: string }) => Promise<ApiReply>;

export interface CodeWizard extends ReadableStore<WizardState> {
  previousStep: () => void;
  keepTyped: (typed: Readonly<Record<string, string>>) => void;
  /** Goes on with a code that was sent before the app was ended. */
  resume: (sent: SentCode) => void;
  sendCode: (send: SendCode, to: PhoneNumber) => Promise<void>;
  resendCode: (send: SendCode) => Promise<ApiReply>;
  verifyCode: (verify: VerifyCode, code: string) => Promise<void>;
}

/** What a step works with. */
export type WizardContext = Omit<CodeWizard, keyof ReadableStore<WizardState>> & {
  formData: WizardData;
};

const NEXT: Record<WizardStep, WizardStep> = { 0: 1, 1: 2, 2: 2 };
const PREVIOUS: Record<WizardStep, WizardStep> = { 0: 0, 1: 0, 2: 1 };

/** Leads through what needs a proven phone number. */
export function createCodeWizard(
  reason: CodeReason,
  onSent: (sent: SentCode) => void = () => undefined,
): CodeWizard {
  const store = createStore<WizardState>({ step: 0, formData: {} });
  const visits = createGeneration();
  const formData = () => store.getSnapshot().formData;

  function goTo(step: WizardStep) {
    visits.next();
    store.publish({ ...store.getSnapshot(), step });
  }
  const nextStep = () => goTo(NEXT[store.getSnapshot().step]);
  const previousStep = () => goTo(PREVIOUS[store.getSnapshot().step]);
  const updateFormData = (patch: WizardData) =>
    store.publish({ ...store.getSnapshot(), formData: { ...formData(), ...patch } });

  /** A code that was confirmed before is void: it belongs to another number, or a newer one was sent. */
  function noteSent({ phoneNumber, country }: PhoneNumber): WizardData {
    const sent = { phoneNumber, country, reason, sentAt: Date.now() };
    onSent(sent);
    return { ...sent, code: undefined };
  }

  /** Confirms what was asked, unless someone left the step meanwhile. */
  async function confirm(asked: Promise<ApiReply>, confirmed: () => WizardData) {
    const visit = visits.current();
    const reply = await asked;
    if (!reply.ok || !visits.isCurrent(visit)) return;
    updateFormData(confirmed());
    nextStep();
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    previousStep,
    keepTyped: (typed) => updateFormData({ typed }),

    resume(sent) {
      // Nobody is taken away from what was done meanwhile.
      if (formData().sentAt) return;
      updateFormData(sent);
      goTo(1);
    },

    sendCode: (send, to) =>
      confirm(send({ phone_number: to.phoneNumber, country: to.country.pk, reason }), () =>
        noteSent(to),
      ),

    async resendCode(send) {
      const visit = visits.current();
      const { phoneNumber, country } = formData();
      const reply = await send(recipient(formData()));
      // Whoever went on meanwhile did so with a code that still counts.
      if (reply.ok && visits.isCurrent(visit) && phoneNumber && country) {
        updateFormData(noteSent({ phoneNumber, country }));
      }
      return reply;
    },

    verifyCode: (verify, code) =>
      confirm(verify({ ...recipient(formData()), code }), () => ({ code })),
  };
}

/** Where the code went. */
export function recipient({ phoneNumber, country, reason }: WizardData): CodeRequestBody {
  if (!phoneNumber || !country || !reason) throw new Error('No code was sent yet');
  return { phone_number: phoneNumber, country: country.pk, reason };
}
