import { FieldMessage } from '../form/FieldMessage';
import { AppDatePickerInput, type AppDatePickerInputProps } from './AppDatePickerInput';
import { usePickerField } from './usePickerField';

interface Props extends Partial<AppDatePickerInputProps> {
  name: string;
}

export function AppDatePickerField({ name, ...rest }: Props) {
  const { input, message } = usePickerField(name);
  return (
    <>
      <AppDatePickerInput {...input} {...rest} />
      <FieldMessage {...message} />
    </>
  );
}
