import { AppPhoneInput, type AppPhoneInputProps } from './inputs/AppPhoneInput';
import { isCountry } from './country';
import { num0Drop, numToEN } from './inputs/digitInput';
import { FieldMessage } from './FieldMessage';
import { useFormField } from './formContext';
import { useTextField } from './useTextField';

interface Props extends Omit<AppPhoneInputProps, 'country'> {
  name?: string;
  countryName?: string;
}

export function AppPhoneField({
  name = 'phoneNumber',
  countryName = 'country',
  onCountryChange,
  ...rest
}: Props) {
  const { setValue, input, message } = useTextField(name);
  const country = useFormField(countryName);
  return (
    <>
      <AppPhoneInput
        {...input}
        country={isCountry(country.value) ? country.value : undefined}
        onCountryChange={(next) => {
          country.setValue(next);
          onCountryChange?.(next);
        }}
        onChangeText={(text) => setValue(num0Drop(numToEN(text)))}
        {...rest}
      />
      <FieldMessage {...message} />
    </>
  );
}
