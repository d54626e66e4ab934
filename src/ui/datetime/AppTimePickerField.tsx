import { FieldMessage } from '../form/FieldMessage';
import { textOf, useFormField } from '../form/formContext';
import { AppTimePickerInput, type AppTimePickerInputProps } from './AppTimePickerInput';

interface Props extends Partial<AppTimePickerInputProps> {
  name: string;
}

export function AppTimePickerField({ name, ...rest }: Props) {
  const { value, setValue, markTouched, error, touched } = useFormField(name);
  const invalid = touched && Boolean(error);
  return (
    <>
      <AppTimePickerInput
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
