import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import * as v from 'valibot';
import { i18n } from '../../i18n/i18n';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppForm } from '../../ui/form/AppForm';
import { AppFormField } from '../../ui/form/AppFormField';
import { AppPasswordField } from '../../ui/form/AppPasswordField';
import type { FormActions } from '../../ui/form/formSubmission';
import { permitNextLeave, type NavigationPermit } from '../../ui/form/leaveGuard';
import { requiredName } from '../../ui/form/requiredText';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';

export interface CameraValues {
  name: string;
  url: string;
}

export const NEW_CAMERA: CameraValues = { name: '', url: '' };

interface Props {
  /** Null adds one. */
  camera: CameraValues | null;
  isAddress: (url: string) => boolean;
  /** Told when what was typed is no such address. */
  addressHint: string;
  /** Told when saving or deleting fails. */
  failure: string;
  save: (values: CameraValues) => Promise<unknown>;
  remove: () => Promise<unknown>;
  /** Stands in the form as well. */
  children?: ReactNode;
}

/** Names, changes and deletes a camera, and leaves when that is done. */
export function CameraForm({
  camera,
  isAddress,
  addressHint,
  failure,
  save,
  remove,
  children,
}: Props) {
  const navigation = useNavigation();
  const [permit] = useState<NavigationPermit>(() => ({ current: false }));
  const { run, busy, failed } = useOneAtATime();
  const leave = () => {
    if (navigation.isFocused()) navigation.goBack();
  };
  async function submit(values: CameraValues, { markSubmitSucceeded }: FormActions) {
    if (!(await run(() => save(values)))) return;
    markSubmitSucceeded();
    leave();
  }
  async function erase() {
    if (!(await run(remove))) return;
    permitNextLeave(permit);
    leave();
  }
  return (
    <AppScreen>
      <AppHeader
        back
        title={i18n.t(camera ? 'camera.cameraEdit' : 'camera.cameraCreate')}
        right={camera ? <DeleteButton disabled={busy} onAccept={() => void erase()} /> : null}
      />
      <AppForm
        initialValues={camera ?? NEW_CAMERA}
        validationSchema={v.object({
          name: requiredName(),
          url: v.pipe(v.string(), v.check(isAddress, addressHint)),
        })}
        submitOnBack
        navigationPermitRef={permit}
        onSubmit={submit}
      >
        <AppErrorMessage error={failure} visible={failed} />
        <AppFormField name="name" iconName="videocam" placeholder={i18n.t('form.cameraName')} />
        {/* Hidden like a password, since there may be one in it. */}
        <AppPasswordField
          name="url"
          iconName="link"
          placeholder={i18n.t('form.cameraUrl')}
          keyboardType="url"
          autoComplete="off"
        />
        {children}
      </AppForm>
    </AppScreen>
  );
}

/** A second press while one is under way does nothing. */
function useOneAtATime() {
  const running = useRef(false);
  const [state, setState] = useState({ busy: false, failed: false });
  async function run(task: () => Promise<unknown>): Promise<boolean> {
    if (running.current) return false;
    running.current = true;
    setState({ busy: true, failed: false });
    const ok = await task().then(
      () => true,
      () => false,
    );
    running.current = false;
    setState({ busy: false, failed: !ok });
    return ok;
  }
  return { ...state, run };
}

function DeleteButton({ disabled, onAccept }: { disabled: boolean; onAccept: () => void }) {
  const withdraw = useRef(() => {});
  // A panel that locks itself takes the question away with the screen.
  useEffect(() => () => withdraw.current(), []);
  return (
    <AppIconButton
      name="delete-forever"
      size={28}
      accessibilityLabel={i18n.t('public.delete')}
      disabled={disabled}
      onPress={() => {
        withdraw.current = AppAlert2B(
          i18n.t('confirm.deleteCameraTitle'),
          i18n.t('confirm.deleteCamera'),
          onAccept,
        );
      }}
    />
  );
}
