import { FieldMessage } from '../form/FieldMessage';
import { textOf, useFormField } from '../form/formContext';
import { AppDatePickerInput, type AppDatePickerInputProps } from './AppDatePickerInput';

interface Props extends Partial<AppDatePickerInputProps> {
  name: string;
}

/** Speaks up as soon as its dialog was closed: nobody is typing here. */
export function AppDatePickerField({ name, ...rest }: Props) {
  const { value, setValue, markTouched, error, touched } = useFormField(name);
  const invalid = touched && Boolean(error);
  return (
    <>
      <AppDatePickerInput
        value={textOf(value)}
        setValue={setValue}
        onBlur={markTouched}
        invalid={invalid}
        {...rest}
      />
      <FieldMessage error={error} visible={invalid} />
    </>
  );
}
