import type { StyleProp, ViewStyle } from 'react-native';
import { AppButton } from '../buttons/AppButton';
import { useFormContext } from './formContext';

interface Props {
  title: string;
  style?: StyleProp<ViewStyle>;
  /** A request of the screen is under way, beside the form's own submission. */
  loading?: boolean;
  disabled?: boolean;
}

/** Pressable with invalid values too: the attempt is what brings the errors up. */
export function AppSubmitButton({ title, style, loading = false, disabled = false }: Props) {
  const { submit, submitting } = useFormContext();
  return (
    <AppButton
      title={title}
      style={style}
      onPress={submit}
      loading={loading || submitting}
      disabled={disabled}
    />
  );
}
