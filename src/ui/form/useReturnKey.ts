import { useEffect, useRef } from 'react';
import type { TextInputInstance } from 'react-native';
import { useStore } from '../../core/shapes/useStore';
import { useFormContext } from './formContext';
import type { AppTextInputProps } from './inputs/AppTextInput';

type ReturnKeyProps = Pick<
  AppTextInputProps,
  'blurOnSubmit' | 'onSubmitEditing' | 'ref' | 'returnKeyType' | 'submitBehavior'
>;

/** The keyboard's return key leads from one text field to the next; in the last one it closes the keyboard. */
export function useReturnKey(multiline = false): ReturnKeyProps {
  const { textFields } = useFormContext();
  const ref = useRef<TextInputInstance>(null);
  useEffect(() => {
    // Fields are mounted in the order in which they stand.
    textFields.publish([...textFields.getSnapshot(), ref]);
    return () => textFields.publish(textFields.getSnapshot().filter((field) => field !== ref));
  }, [textFields]);
  const next = useStore(textFields, (fields) => {
    const at = fields.indexOf(ref);
    return at < 0 ? undefined : fields[at + 1];
  });
  if (!next || multiline) return { ref };
  return {
    ref,
    returnKeyType: 'next',
    submitBehavior: 'submit',
    onSubmitEditing: () => next.current?.focus(),
  };
}
