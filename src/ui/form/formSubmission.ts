import type { FieldValues, UseFormReturn } from 'react-hook-form';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { permitNextLeave, type NavigationPermit } from './leaveGuard';
import { createSubmissionGate } from './submissionGate';

export interface SubmissionState {
  /** Someone tried to submit since the form was mounted or reset: fields show their errors. */
  attempted: boolean;
  submitting: boolean;
  /** The last submission threw, so the screen itself has nothing to say about it. */
  failed: boolean;
}

export type FormActions = Pick<UseFormReturn, 'setValue' | 'setError'> & {
  /** Back to these values, or to the first ones, as if nobody had touched the form. */
  reset: (values?: FieldValues) => void;
  /**
   * Makes the submitted values the unchanged state and lets the next leave of the screen pass. Call
   * it after a successful save, before navigating away.
   */
  markSubmitSucceeded: () => void;
};

export type SubmitHandler = (values: FieldValues, actions: FormActions) => void | Promise<void>;

export interface FormSubmission {
  reset: FormActions['reset'];
  state: ReadableStore<SubmissionState>;
  /** Rejects when the handler fails. */
  submit: (onSubmit: SubmitHandler) => Promise<void>;
}

type Form = Pick<UseFormReturn, 'handleSubmit' | 'reset' | 'setValue' | 'setError'>;

/** The one way by which a form is submitted, whoever asks for it. */
export function createFormSubmission(form: Form, permit: NavigationPermit): FormSubmission {
  const gate = createSubmissionGate();
  const state = createStore<SubmissionState>({
    attempted: false,
    submitting: false,
    failed: false,
  });
  const update = (patch: Partial<SubmissionState>) =>
    state.publish({ ...state.getSnapshot(), ...patch });

  function reset(values?: FieldValues) {
    update({ attempted: false, failed: false });
    form.reset(values);
  }

  function actionsFor(values: FieldValues): FormActions {
    return {
      reset,
      setValue: form.setValue,
      setError: form.setError,
      markSubmitSucceeded() {
        // The permit comes first: the reset may already let someone leave.
        permitNextLeave(permit);
        reset(values);
      },
    };
  }

  async function send(values: FieldValues, onSubmit: SubmitHandler) {
    const sending = gate.run(() => onSubmit(values, actionsFor(values)));
    update({ submitting: true });
    try {
      await sending;
    } catch (error) {
      update({ failed: true });
      throw error;
    } finally {
      update({ submitting: gate.isActive() });
    }
  }

  return {
    state,
    reset,
    submit(onSubmit) {
      update({ attempted: true, failed: false });
      return form.handleSubmit((values) => send(values, onSubmit))();
    },
  };
}
