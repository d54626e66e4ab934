import { AppTextInput, type AppTextInputProps } from './inputs/AppTextInput';
import { num0Drop, numToEN } from './inputs/digitInput';
import { FieldMessage } from './FieldMessage';
import { useTextField } from './useTextField';

export interface AppFormFieldProps extends AppTextInputProps {
  name: string;
  /** Stores Persian and Arabic digits as ASCII ones. */
  enDigit?: boolean;
  /** With `enDigit`: drops leading zeros. */
  zeroDrop?: boolean;
}

export function AppFormField({
  name,
  enDigit = false,
  zeroDrop = false,
  accessibilityHint,
  accessibilityState,
  ...rest
}: AppFormFieldProps) {
  const { setValue, input, message } = useTextField(name, rest.multiline);
  const hints = [accessibilityHint, input.accessibilityHint].filter(Boolean);

  function changeText(text: string) {
    if (!enDigit) return setValue(text);
    const digits = numToEN(text);
    setValue(zeroDrop ? num0Drop(digits) : digits);
  }

  return (
    <>
      <AppTextInput
        {...input}
        onChangeText={changeText}
        // An empty one would hide the hint that the input has of its own.
        accessibilityHint={hints.join('. ') || undefined}
        accessibilityState={{ ...accessibilityState, ...input.accessibilityState }}
        {...rest}
      />
      <FieldMessage {...message} />
    </>
  );
}
