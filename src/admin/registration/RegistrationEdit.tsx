import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import * as v from 'valibot';
import { registrationApi } from '../../core/api/endpoints/registrationApi';
import { useWrite } from '../../core/api/useWrite';
import { liveHome } from '../../core/family/liveHome';
import { useDevice, useSelectedFamily } from '../../core/family/useLiveHome';
import { ACCESS_LEVEL } from '../../core/model/access';
import type { Registration, ResourceId } from '../../core/model/types';
import type { RouteParams } from '../../core/routes';
import {
  type DeviceMenuAction,
  deviceMenuPermission,
} from '../../devices/menu/deviceMenuPermission';
import { channelDisplayName } from '../../devices/tiles/channelDisplayName';
import { textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { AppActionSheet } from '../../ui/dialogs/AppActionSheet';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppForm } from '../../ui/form/AppForm';
import { AppFormField } from '../../ui/form/AppFormField';
import { AppPickerField } from '../../ui/form/AppPickerField';
import type { FormActions } from '../../ui/form/formSubmission';
import { type NavigationPermit, permitNextLeave } from '../../ui/form/leaveGuard';
import { requiredName } from '../../ui/form/requiredText';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { AppText } from '../../ui/text/AppText';
import type { Deletion } from '../deletion';
import { useWayOut } from '../useWayOut';
import {
  buildInitialRegistrationValues,
  channelFieldName,
  editableRegistrationPermissions,
  registrationChange,
  type RegistrationValues,
  sortedChannels,
} from './registrationForm';

export function RegistrationEdit() {
  const { registrationPK } = useRoute<RouteProp<RouteParams, 'RegistrationEdit'>>().params;
  const registration = useDevice(registrationPK);
  return registration && <EditForm key={registrationPK} registration={registration} />;
}

/** Whether the user may do that, by what is known now of the device and the home. */
function isAllowed(pk: ResourceId, action: DeviceMenuAction): boolean {
  const registration = liveHome.device(pk);
  return !!registration && deviceMenuPermission(registration, liveHome.access(pk), action).ok;
}

/** Names a device and its channels, and moves it to another room. */
function EditForm({ registration }: { registration: Registration }) {
  const { pk } = registration;
  const styles = useThemedStyles(makeStyles);
  const [initial] = useState(() => buildInitialRegistrationValues(registration));
  const [permit] = useState<NavigationPermit>(() => ({ current: false }));
  const wayOut = useWayOut();
  const { name } = registration;
  const { request, errorMessage } = useWrite(registrationApi.updateRegistration, {
    action: i18n.t('home.deviceEdit'),
    name,
    isAllowed: () => isAllowed(pk, 'edit'),
  });
  const deletion = useWrite(registrationApi.deleteRegistration, {
    action: i18n.t('home.registrationDelete'),
    name,
    isAllowed: () => isAllowed(pk, 'delete'),
  });
  const failure = errorMessage ?? deletion.errorMessage;
  const { canEditName, canEditChannels, canEditZone } =
    editableRegistrationPermissions(registration);
  // A device moves only between rooms that the user may change.
  const zones = useSelectedFamily(
    (home) =>
      home?.zones
        .filter(({ permission }) => permission?.level === ACCESS_LEVEL.EDIT)
        .map((zone) => ({ pk: zone.pk, name: zone.name })) ?? [],
  );
  const channels = canEditChannels ? sortedChannels(registration) : [];

  const rules: Record<string, v.GenericSchema> = {
    ...(canEditName && { name: requiredName() }),
    ...(canEditZone && { zone: v.looseObject({}, i18n.t('error.required')) }),
    ...Object.fromEntries(channels.map(({ index }) => [channelFieldName(index), requiredName()])),
  };

  async function save(values: RegistrationValues, { markSubmitSucceeded }: FormActions) {
    if (!(await request(pk, registrationChange(initial, values))).ok) return;
    markSubmitSucceeded();
    wayOut.toTabs();
  }

  return (
    <AppScreen>
      <AppHeader
        back
        title={i18n.t('home.deviceEdit')}
        right={
          canEditName ? (
            <DeviceActions
              registration={registration}
              deletion={deletion}
              onDeleted={() => {
                permitNextLeave(permit);
                wayOut.toTabs();
              }}
            />
          ) : null
        }
      />
      <AppForm
        initialValues={initial}
        validationSchema={v.object(rules)}
        submitOnBack={canEditName || canEditChannels || canEditZone}
        navigationPermitRef={permit}
        onSubmit={save}
      >
        <AppErrorMessage error={failure} visible={failure !== null} />
        <AppFormField
          name="name"
          iconName="device-hub"
          placeholder={i18n.t('form.deviceName')}
          editable={canEditName}
        />
        <AppText aria-hidden style={styles.caption}>
          {i18n.t('form.zone')}
        </AppText>
        <AppPickerField
          name="zone"
          items={zones}
          nameLabel="name"
          indexLabel="pk"
          iconName="home"
          placeholder={i18n.t('form.zone')}
          disabled={!canEditZone || zones.length === 0}
        />
        {channels.length > 0 ? (
          <View style={styles.channels}>
            <AppText role="heading" aria-level={2} style={styles.title}>
              {i18n.t('home.channelNames')}
            </AppText>
            <AppText style={styles.caption}>{i18n.t('home.channelNamesDescription')}</AppText>
            {channels.map(({ index }) => (
              <AppFormField
                key={index}
                name={channelFieldName(index)}
                iconName="label-outline"
                placeholder={channelDisplayName({ index })}
              />
            ))}
          </View>
        ) : null}
      </AppForm>
    </AppScreen>
  );
}

interface ActionsProps {
  registration: Registration;
  deletion: Deletion;
  onDeleted: () => void;
}

function DeviceActions({
  registration: { pk, name },
  deletion: { request, loading },
  onDeleted,
}: ActionsProps) {
  const { theme } = useActiveTheme();
  const [isOpen, setOpen] = useState(false);
  async function remove() {
    const { ok } = await request(pk);
    // The form goes with its device, and with the form whoever waits for the reply.
    if (ok || !liveHome.device(pk)) onDeleted();
  }
  return (
    <>
      <AppIconButton
        name="more-vert"
        color={theme.accent}
        accessibilityLabel={i18n.t('home.deviceActionsTitle')}
        busy={loading}
        onPress={() => setOpen(true)}
      />
      <AppActionSheet
        visible={isOpen}
        onClose={() => setOpen(false)}
        title={name}
        cancelLabel={i18n.t('public.cancel')}
        actions={[
          {
            label: i18n.t('home.registrationDelete'),
            destructive: true,
            disabled: loading,
            onPress: () =>
              void AppAlert2B(
                i18n.t('confirm.deleteDeviceTitle'),
                i18n.t('confirm.deleteDevice'),
                () => void remove(),
              ),
          },
        ]}
      />
    </>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    channels: { marginTop: space.large, gap: space.small },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    caption: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
  });
