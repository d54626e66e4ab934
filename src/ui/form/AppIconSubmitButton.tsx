import { AppIconButton, type AppIconButtonProps } from '../buttons/AppIconButton';
import { useFormContext } from './formContext';

export function AppIconSubmitButton(props: AppIconButtonProps) {
  const { submit } = useFormContext();
  return <AppIconButton onPress={submit} {...props} />;
}
