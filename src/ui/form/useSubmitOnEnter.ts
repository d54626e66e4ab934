import { Platform } from 'react-native';
import type { AppTextInputProps } from './inputs/AppTextInput';
import { useFormContext } from './formContext';

/** In a browser the Enter key sends a form; on a phone it only closes the keyboard. */
export function useSubmitOnEnter(): Pick<AppTextInputProps, 'onSubmitEditing' | 'blurOnSubmit'> {
  const { submit } = useFormContext();
  return Platform.OS === 'web' ? { onSubmitEditing: submit, blurOnSubmit: false } : {};
}
