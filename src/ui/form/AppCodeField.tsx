import { i18n } from '../../i18n/i18n';
import { AppCodeInput, type AppCodeInputProps } from './inputs/AppCodeInput';
import { FieldMessage } from './FieldMessage';
import { textOf, useFormContext, useFormField } from './formContext';
import { useReturnKey } from './useReturnKey';

interface Props extends Partial<AppCodeInputProps> {
  name?: string;
  /** Sends the form as soon as the last digit is in. */
  autoSubmit?: boolean;
  /** Called with every change, once the form has it. */
  onEdited?: (code: string) => void;
}

/** The code of an SMS. */
export function AppCodeField({ name = 'code', autoSubmit = true, onEdited, ...rest }: Props) {
  const { value, setValue, error, showError, messageId } = useFormField(name);
  const { submit } = useFormContext();
  const returnKey = useReturnKey();
  return (
    <>
      <AppCodeInput
        value={textOf(value)}
        onChange={(code) => {
          setValue(code);
          onEdited?.(code);
        }}
        onFulfill={autoSubmit ? submit : undefined}
        autoFocus
        error={showError}
        accessibilityLabel={i18n.t('auth.verifyTitle')}
        aria-describedby={showError ? messageId : undefined}
        {...returnKey}
        {...rest}
      />
      <FieldMessage id={messageId} error={error} visible={showError} />
    </>
  );
}
