import { AppTextInput, type AppTextInputProps } from '../form/inputs/AppTextInput';
import { autoDirectionStyle } from './textDirection';

/** Turns to the script that is being typed. */
export function AutoDirectionTextInput({ inputStyle, ...rest }: AppTextInputProps) {
  return <AppTextInput {...rest} inputStyle={[autoDirectionStyle(rest.value), inputStyle]} />;
}
