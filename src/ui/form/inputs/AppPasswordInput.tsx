import { useState } from 'react';
import { i18n } from '../../../i18n/i18n';
import { AppIconButton } from '../../buttons/AppIconButton';
import { AppTextInput, type AppTextInputProps } from './AppTextInput';

export function AppPasswordInput({ editable = true, ...rest }: AppTextInputProps) {
  const [revealed, setRevealed] = useState(false);
  // What stands in a locked field is hidden, and stays so when the field is unlocked.
  if (revealed && !editable) setRevealed(false);
  const shown = revealed && editable;
  return (
    <AppTextInput
      autoCapitalize="none"
      autoComplete="current-password"
      {...rest}
      editable={editable}
      secureTextEntry={!shown}
      trailingAccessory={
        <AppIconButton
          type="Ionicons"
          name={shown ? 'eye-off' : 'eye'}
          size={20}
          disabled={!editable}
          accessibilityLabel={i18n.t(
            shown ? 'accessibility.hidePassword' : 'accessibility.showPassword',
          )}
          accessibilityState={{ expanded: shown }}
          onPress={() => setRevealed(!shown)}
        />
      }
    />
  );
}
