import { createContext, type RefObject, useContext, useId } from 'react';
import { useController } from 'react-hook-form';
import type { TextInputInstance } from 'react-native';
import { createStore, type Store } from '../../core/shapes/store';
import type { SubmissionState } from './formSubmission';

type TextField = RefObject<TextInputInstance | null>;

/** The text fields of a form, in the order in which they stand. */
export const createTextFields = () => createStore<readonly TextField[]>([]);

export interface FormContextValue extends SubmissionState {
  textFields: Store<readonly TextField[]>;
  /** The save button is disabled while a value is wrong, so a field tells why as soon as it is left. */
  explainsAtOnce: boolean;
  /** For buttons and keys. A failure shows in the form and in the log. */
  submit: () => void;
}

export const FormContext = createContext<FormContextValue | null>(null);

export function useFormContext(): FormContextValue {
  const form = useContext(FormContext);
  if (!form) throw new Error('A form field needs an AppForm around it');
  return form;
}

export interface FormField {
  value: unknown;
  setValue: (value: unknown) => void;
  markTouched: () => void;
  error: string | undefined;
  /** Someone left the field or tried to submit the form. */
  touched: boolean;
  /** Fields speak up once they were left or the form was submitted: nobody is scolded while typing. */
  showError: boolean;
  /** Leads from the control to the message that explains it. */
  messageId: string;
}

/** One value of the surrounding form. */
export function useFormField(name: string): FormField {
  const { attempted, explainsAtOnce } = useFormContext();
  const messageId = useId();
  // Both are read at every drawing: the form state only reports what has been asked for.
  const {
    field,
    fieldState: { error, isTouched },
  } = useController({ name });
  const value: unknown = field.value;
  return {
    value,
    // Wrapped, or a record with a member called "target" would be taken for an event.
    setValue: (next) => field.onChange({ target: { value: next } }),
    markTouched: field.onBlur,
    error: error?.message,
    touched: isTouched || attempted,
    showError: (attempted || (explainsAtOnce && isTouched)) && Boolean(error?.message),
    messageId,
  };
}

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
