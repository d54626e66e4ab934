import { AppPasswordInput } from './inputs/AppPasswordInput';
import type { AppTextInputProps } from './inputs/AppTextInput';
import { FieldMessage } from './FieldMessage';
import { useTextField } from './useTextField';

/** Give `autoComplete="new-password"` where a password is chosen. */
export function AppPasswordField({ name, ...rest }: { name: string } & AppTextInputProps) {
  const { setValue, input, message } = useTextField(name);
  return (
    <>
      <AppPasswordInput {...input} onChangeText={setValue} {...rest} />
      <FieldMessage {...message} />
    </>
  );
}
