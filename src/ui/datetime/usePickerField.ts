import { textOf, useFormField } from '../form/formContext';

/** For a field with a dialog. It speaks up as soon as that was closed: nobody is typing here. */
export function usePickerField(name: string) {
  const { value, setValue, markTouched, error, touched } = useFormField(name);
  const invalid = touched && Boolean(error);
  return {
    input: { value: textOf(value), setValue, onBlur: markTouched, invalid },
    message: { error, visible: invalid },
  };
}
