import { AppPhoneInput, type AppPhoneInputProps } from './inputs/AppPhoneInput';
import { isCountry } from './country';
import { num0Drop, numToEN } from './inputs/digitInput';
import { FieldMessage } from './FieldMessage';
import { textOf, useFormField } from './formContext';
import { useReturnKey } from './useReturnKey';

interface Props extends Omit<AppPhoneInputProps, 'country'> {
  name?: string;
  countryName?: string;
}

export function AppPhoneField({
  name = 'phoneNumber',
  countryName = 'country',
  countries = [],
  onCountryChange,
  ...rest
}: Props) {
  const { value, setValue, markTouched, error, showError, messageId } = useFormField(name);
  const country = useFormField(countryName);
  const returnKey = useReturnKey();
  return (
    <>
      <AppPhoneInput
        countries={countries}
        country={isCountry(country.value) ? country.value : undefined}
        onCountryChange={(next) => {
          country.setValue(next);
          onCountryChange?.(next);
        }}
        value={textOf(value)}
        onChangeText={(text) => setValue(num0Drop(numToEN(text)))}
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
