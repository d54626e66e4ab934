import { standardSchemaResolver } from '@hookform/resolvers/standard-schema';
import {
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useState,
} from 'react';
import { FormProvider, useForm, useFormState, type FieldValues } from 'react-hook-form';
import { ScrollView, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { GenericSchema } from 'valibot';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { columnWidth } from '../../theme/measures';
import { AboveKeyboard } from '../surface/AboveKeyboard';
import { AppErrorMessage } from './AppErrorMessage';
import { createTextFields, FormContext } from './formContext';
import { createFormSubmission, type FormActions } from './formSubmission';
import type { NavigationPermit } from './leaveGuard';
import { StickySaveBar } from './StickySaveBar';

export interface FormHandle {
  getValues: () => FieldValues;
  /** Rejects when `onSubmit` does. */
  submit: () => Promise<void>;
  reset: FormActions['reset'];
}

interface Props<Values extends FieldValues> {
  /** Read once. A screen that turns to another record gives the form another `key`. */
  initialValues: Values;
  onSubmit: (values: Values, actions: FormActions) => void | Promise<void>;
  /** Build it while drawing, so that its messages speak the current language. */
  validationSchema: GenericSchema<FieldValues>;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
  formRef?: Ref<FormHandle>;
  /** Gets what stands in the form when it goes, for whoever comes back to it. */
  keepValues?: (values: Values) => void;
  /** The layout of edit screens: a save bar that stays in sight, and a question before leaving. */
  submitOnBack?: boolean;
  navigationPermitRef?: NavigationPermit;
}

export function AppForm<Values extends FieldValues>({
  initialValues,
  onSubmit,
  validationSchema,
  children,
  style,
  formRef,
  keepValues,
  submitOnBack = false,
  navigationPermitRef,
}: Props<Values>) {
  const form = useForm<FieldValues>({
    defaultValues: initialValues,
    mode: 'all',
    shouldFocusError: false,
    // Raw, because a schema drops the fields that it has no rule for.
    resolver: standardSchemaResolver(validationSchema, undefined, { raw: true }),
  });
  const [ownPermit] = useState<NavigationPermit>(() => ({ current: false }));
  const permit = navigationPermitRef ?? ownPermit;
  const [submission] = useState(() => createFormSubmission(form, permit));
  const state = useStore(submission.state);
  const { isDirty } = useFormState({ control: form.control });
  const [textFields] = useState(createTextFields);
  const { bottom } = useSafeAreaInsets();

  const submit = () =>
    submission.submit((values, actions) => onSubmit({ ...initialValues, ...values }, actions));
  useImperativeHandle(formRef, () => ({
    getValues: form.getValues,
    submit,
    reset: submission.reset,
  }));

  const keep = useEffectEvent(() => keepValues?.({ ...initialValues, ...form.getValues() }));
  useEffect(() => () => keep(), []);

  const content = (
    <View style={styles.column}>
      <AppErrorMessage error={i18n.t('error.badRequest')} visible={state.failed} />
      {children}
    </View>
  );
  return (
    <FormProvider {...form}>
      <FormContext
        value={{
          ...state,
          textFields,
          explainsAtOnce: submitOnBack,
          submit: () => {
            // The save button is grey then, and the Enter key does what it does.
            if (submitOnBack && !isDirty) return;
            submit().catch((error: unknown) => console.error('A form could not be sent', error));
          },
        }}
      >
        <AboveKeyboard>
          <ScrollView
            style={style}
            contentContainerStyle={[
              styles.content,
              // Where there is a save bar, the bar keeps clear of the edge of the screen.
              !submitOnBack && { paddingBottom: MARGIN + bottom },
            ]}
            showsVerticalScrollIndicator={false}
            alwaysBounceVertical={false}
            nestedScrollEnabled
            keyboardShouldPersistTaps="handled"
          >
            {content}
          </ScrollView>
          {submitOnBack ? <StickySaveBar permit={permit} /> : null}
        </AboveKeyboard>
      </FormContext>
    </FormProvider>
  );
}

const MARGIN = 12;

const styles = StyleSheet.create({
  // The content begins at the top: if it were centred, it would jump when the keyboard opens.
  content: { flexGrow: 1, alignItems: 'center', paddingHorizontal: 20, paddingVertical: MARGIN },
  column: { width: '100%', maxWidth: columnWidth },
});
