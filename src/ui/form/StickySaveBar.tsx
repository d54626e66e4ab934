import { useFormState } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { i18n } from '../../i18n/i18n';
import { AppButton } from '../buttons/AppButton';
import { useFormContext } from './formContext';
import type { NavigationPermit } from './leaveGuard';
import { useUnsavedChanges } from './useUnsavedChanges';

/** Saves what was changed, and asks before a screen with unsaved changes is left. */
export function StickySaveBar({ permit }: { permit: NavigationPermit }) {
  const { submit, submitting } = useFormContext();
  const { isDirty, isValid } = useFormState();
  const { bottom } = useSafeAreaInsets();
  useUnsavedChanges({ dirty: isDirty, submitting, permitRef: permit });
  return (
    <View style={[styles.bar, { paddingBottom: Math.max(bottom, 12) }]}>
      <AppButton
        title={i18n.t('public.save')}
        onPress={submit}
        disabled={!isDirty || !isValid}
        loading={submitting}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    width: '100%',
    maxWidth: 800,
    alignSelf: 'center',
    paddingHorizontal: 20,
    paddingTop: 8,
  },
});
