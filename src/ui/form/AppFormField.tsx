import { AppTextInput, type AppTextInputProps } from './inputs/AppTextInput';
import { num0Drop, numToEN } from './inputs/digitInput';
import { FieldMessage } from './FieldMessage';
import { textOf, useFormField } from './formContext';
import { useReturnKey } from './useReturnKey';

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
  const { value, setValue, markTouched, error, showError, messageId } = useFormField(name);
  const returnKey = useReturnKey(rest.multiline);

  function changeText(text: string) {
    if (!enDigit) return setValue(text);
    const digits = numToEN(text);
    setValue(zeroDrop ? num0Drop(digits) : digits);
  }

  return (
    <>
      <AppTextInput
        value={textOf(value)}
        onChangeText={changeText}
        onBlur={markTouched}
        accessibilityHint={[accessibilityHint, showError && error].filter(Boolean).join('. ')}
        accessibilityState={{ ...accessibilityState, invalid: showError }}
        aria-describedby={showError ? messageId : undefined}
        {...returnKey}
        {...rest}
      />
      <FieldMessage id={messageId} error={error} visible={showError} />
    </>
  );
}
