import { AppPasswordInput } from './inputs/AppPasswordInput';
import type { AppTextInputProps } from './inputs/AppTextInput';
import { FieldMessage } from './FieldMessage';
import { textOf, useFormField } from './formContext';
import { useReturnKey } from './useReturnKey';

/** Give `autoComplete="new-password"` where a password is chosen. */
export function AppPasswordField({ name, ...rest }: { name: string } & AppTextInputProps) {
  const { value, setValue, markTouched, error, showError, messageId } = useFormField(name);
  const returnKey = useReturnKey();
  return (
    <>
      <AppPasswordInput
        value={textOf(value)}
        onChangeText={setValue}
        onBlur={markTouched}
        accessibilityHint={showError ? error : undefined}
        accessibilityState={{ invalid: showError }}
        aria-describedby={showError ? messageId : undefined}
        {...returnKey}
        {...rest}
      />
      <FieldMessage id={messageId} error={error} visible={showError} />
    </>
  );
}
