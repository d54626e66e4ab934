import { textOf, useFormField } from './formContext';
import { useReturnKey } from './useReturnKey';

/** What a text input of a form and the message under it have in common, whatever is typed there. */
export function useTextField(name: string, multiline = false) {
  const { value, setValue, markTouched, error, showError, messageId } = useFormField(name);
  const returnKey = useReturnKey(multiline);
  return {
    setValue,
    input: {
      value: textOf(value),
      onBlur: markTouched,
      accessibilityHint: showError ? error : undefined,
      accessibilityState: { invalid: showError },
      'aria-describedby': showError ? messageId : undefined,
      ...returnKey,
    },
    message: { id: messageId, error, visible: showError },
  };
}
