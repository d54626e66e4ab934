import { FieldMessage } from '../form/FieldMessage';
import { AppTimePickerInput, type AppTimePickerInputProps } from './AppTimePickerInput';
import { usePickerField } from './usePickerField';

interface Props extends Partial<AppTimePickerInputProps> {
  name: string;
}

export function AppTimePickerField({ name, ...rest }: Props) {
  const { input, message } = usePickerField(name);
  return (
    <>
      <AppTimePickerInput {...input} {...rest} />
      <FieldMessage {...message} />
    </>
  );
}
