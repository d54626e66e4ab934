import { AppPhoneInput, type AppPhoneInputProps } from './inputs/AppPhoneInput';
import { isCountry } from './country';
import { localNumber } from './inputs/digitInput';
import { FieldMessage } from './FieldMessage';
import { useFormField } from './formContext';
import { useTextField } from './useTextField';

interface Props extends Omit<AppPhoneInputProps, 'country'> {
  name?: string;
  countryName?: string;
  /** Called with every change of the number or the country, once the form has it. */
  onEdited?: () => void;
}

export function AppPhoneField({
  name = 'phoneNumber',
  countryName = 'country',
  onCountryChange,
  onEdited,
  ...rest
}: Props) {
  const { setValue, input, message } = useTextField(name);
  const chosen = useFormField(countryName);
  const country = isCountry(chosen.value) ? chosen.value : undefined;

  function setNumber(text: string, code: string | undefined) {
    setValue(localNumber(text, code));
    onEdited?.();
  }

  return (
    <>
      <AppPhoneInput
        {...input}
        country={country}
        onCountryChange={(next) => {
          chosen.setValue(next);
          onCountryChange?.(next);
          // The number may have been pasted with the code of this country.
          setNumber(input.value, next.code);
        }}
        onChangeText={(text) => setNumber(text, country?.code)}
        {...rest}
      />
      <FieldMessage {...message} />
    </>
  );
}
