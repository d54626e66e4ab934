import { textOf, useFormField } from '../form/formContext';

/** For a field that opens a dialog. Its error shows once the dialog has closed: nobody is typing. */
export function usePickerField(name: string) {
  const { value, setValue, markTouched, error, touched } = useFormField(name);
  const invalid = touched && Boolean(error);
  return {
    input: { value: textOf(value), setValue, onBlur: markTouched, invalid },
    message: { error, visible: invalid },
  };
}
