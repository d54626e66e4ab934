import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type TextInputInstance } from 'react-native';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { useStore } from '../../core/shapes/useStore';
import { localizeDigits } from '../../i18n/digits';
import { textStart } from '../../i18n/direction';
import { panelText, type PanelTextKey } from '../../i18n/panelText';
import { textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppTextInput, type AppTextInputProps } from '../../ui/form/inputs/AppTextInput';
import { AppText } from '../../ui/text/AppText';
import { createPinEntry, PIN_LENGTH } from './pinEntry';
import { RecoveryHelp } from './RecoveryHelp';
import { SettingsNotice } from './SettingsNotice';
import { usePanel } from './usePanel';

interface Props {
  /** Sets a new PIN in place of asking for the present one. */
  change?: boolean;
  /** Heard also when the form is gone: a changed PIN locks the panel, which takes the form away. */
  onSuccess: () => void;
  onPendingChange: (isPending: boolean) => void;
}

export function PanelPINForm({ change = false, onSuccess, onPendingChange }: Props) {
  const panel = usePanel();
  const styles = useThemedStyles(makeStyles);
  const [entry] = useState(() =>
    createPinEntry({ runtime: panelRuntime, panel, change, onSuccess }),
  );
  const { pin, confirmation, message, isChecking, isComplete, secondsLeft } = useStore(entry);
  const confirmationInput = useRef<TextInputInstance>(null);
  const canType = !isChecking && secondsLeft === 0;
  const canSubmit = canType && panel.storageReady && isComplete;
  const submit = () => {
    if (canSubmit) void entry.submit();
  };

  useEffect(() => entry.start(), [entry]);
  useEffect(() => onPendingChange(isChecking), [isChecking, onPendingChange]);

  return (
    <View>
      {!change && panel.presetPIN ? (
        <SettingsNotice warning icon="key" message={panelText('presetPin')} />
      ) : null}
      <PinInput
        label={change ? 'newPin' : 'pin'}
        value={pin}
        editable={canType}
        onChangeText={(text) => entry.type('pin', text)}
        {...(change
          ? {
              returnKeyType: 'next',
              submitBehavior: 'submit',
              onSubmitEditing: () => confirmationInput.current?.focus(),
            }
          : { onSubmitEditing: submit })}
      />
      {change ? (
        <PinInput
          ref={confirmationInput}
          label="confirmPin"
          value={confirmation}
          editable={canType}
          onChangeText={(text) => entry.type('confirmation', text)}
          onSubmitEditing={submit}
        />
      ) : null}
      <AppErrorMessage visible error={message} />
      {secondsLeft > 0 ? (
        <AppText aria-live="polite" style={styles.countdown}>
          {`${localizeDigits(secondsLeft)} ${panelText('secondsRemaining')}`}
        </AppText>
      ) : null}
      <AppButton
        title={panelText(change ? 'savePin' : 'unlock')}
        loading={isChecking}
        disabled={!canSubmit}
        onPress={submit}
      />
      {change ? null : <RecoveryHelp />}
    </View>
  );
}

type PinInputProps = Omit<AppTextInputProps, 'label'> & { label: PanelTextKey };

function PinInput({ label, ...rest }: PinInputProps) {
  return (
    <AppTextInput
      {...rest}
      label={panelText(label)}
      iconName="lock-outline"
      secureTextEntry
      keyboardType="number-pad"
      autoComplete="off"
      maxLength={PIN_LENGTH}
    />
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    // Under the message, which says the rest.
    countdown: {
      paddingHorizontal: 14,
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
  });
