import { toAsciiDigits } from '../../i18n/digits';
import { AppPasswordInput } from './inputs/AppPasswordInput';
import type { AppTextInputProps } from './inputs/AppTextInput';
import { FieldMessage } from './FieldMessage';
import { useTextField } from './useTextField';

/**
 * Give `autoComplete="new-password"` where a password is chosen. Persian digits then become Latin ones:
 * nobody sees them in a hidden field, and another keyboard could not write them.
 */
export function AppPasswordField({ name, ...rest }: { name: string } & AppTextInputProps) {
  const { setValue, input, message } = useTextField(name);
  const isChosen = rest.autoComplete === 'new-password';
  return (
    <>
      <AppPasswordInput
        {...input}
        onChangeText={(text) => setValue(isChosen ? toAsciiDigits(text) : text)}
        {...rest}
      />
      <FieldMessage {...message} />
    </>
  );
}
