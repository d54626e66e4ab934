import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import * as v from 'valibot';
import { zoneApi } from '../../core/api/endpoints/zoneApi';
import { useWrite } from '../../core/api/useWrite';
import { useApiResource } from '../../core/api/useApiResource';
import { liveHome } from '../../core/family/liveHome';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { isPlainRecord, sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import type { RouteParams } from '../../core/routes';
import { useOwnHome } from '../../home/useOwnHome';
import { i18n } from '../../i18n/i18n';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { AppActionSheet } from '../../ui/dialogs/AppActionSheet';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppForm } from '../../ui/form/AppForm';
import { AppFormField } from '../../ui/form/AppFormField';
import type { FormActions } from '../../ui/form/formSubmission';
import { permitNextLeave, type NavigationPermit } from '../../ui/form/leaveGuard';
import { requiredName } from '../../ui/form/requiredText';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { ClosedScreen } from '../ClosedScreen';
import type { Deletion } from '../deletion';
import { useWayOut } from '../useWayOut';

interface ZoneRecord {
  pk: ResourceId;
  name: string;
  permission?: { delete?: boolean };
}
const isZone = (data: unknown): data is ZoneRecord =>
  isPlainRecord(data) && typeof data['name'] === 'string';
const neverEmpty = () => false;

/** Whether the user may change the room, or make one, by what is known now of the home on the screen. */
function mayEdit(homePK: ResourceId, zonePK: ResourceId | null): boolean {
  const { family } = liveHome.getSnapshot();
  if (!sameID(family?.pk, homePK) || family?.permission?.edit !== true) return false;
  const zone = family.zones.find(({ pk }) => sameID(pk, zonePK));
  return zonePK === null || zone?.permission?.level === 1;
}

/** Makes a room, or names and deletes one. */
export function ZoneEdit() {
  const { zonePK } = useRoute<RouteProp<RouteParams, 'ZoneEdit'>>().params;
  const title = i18n.t(zonePK === null ? 'home.zoneCreate' : 'home.zoneInfo');
  const homePK = useOwnHome();
  const zone = useApiResource(zoneApi.getZone, { validate: isZone, isEmpty: neverEmpty });
  const { request } = zone;
  useEffect(() => {
    if (zonePK !== null && homePK !== null) void request(zonePK);
  }, [request, zonePK, homePK]);

  if (homePK === null) return <ClosedScreen title={title} />;
  if (zonePK === null || zone.data) {
    return <ZoneForm title={title} homePK={homePK} zone={zone.data} />;
  }
  return (
    <AppScreen>
      <AppHeader back title={title} />
      <ReadState of={zone} />
    </AppScreen>
  );
}

interface FormProps {
  title: string;
  homePK: ResourceId;
  /** Null makes a new one. */
  zone: ZoneRecord | null;
}

function ZoneForm({ title, homePK, zone }: FormProps) {
  const zonePK = zone?.pk ?? null;
  const [permit] = useState<NavigationPermit>(() => ({ current: false }));
  const canEdit = useSelectedFamily(() => mayEdit(homePK, zonePK));
  /** A try whose answer got lost may have made the room, by this name. */
  const firstName = useRef<string>(undefined);
  const wayOut = useWayOut();
  const terms = { name: zone?.name, isAllowed: () => mayEdit(homePK, zonePK) };
  const creation = useWrite(zoneApi.createZone, { action: title, ...terms });
  const renaming = useWrite(zoneApi.updateZone, { action: title, ...terms });
  const deletion = useWrite(zoneApi.deleteZone, {
    action: i18n.t('confirm.deleteZoneTilte'),
    ...terms,
  });
  const failure = creation.errorMessage ?? renaming.errorMessage ?? deletion.errorMessage;

  async function save({ name }: { name: string }, { markSubmitSucceeded }: FormActions) {
    const typed = name.trim();
    firstName.current ??= typed;
    const reply = await (zonePK === null
      ? creation.request(homePK, typed, firstName.current)
      : renaming.request(zonePK, typed));
    if (!reply.ok) return;
    markSubmitSucceeded();
    wayOut.toTabs();
  }

  return (
    <AppScreen>
      <AppHeader
        back
        title={title}
        right={
          zone && canEdit && zone.permission?.delete === true ? (
            <ZoneMenu
              zone={zone}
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
        initialValues={{ name: zone?.name ?? '' }}
        validationSchema={v.object({ name: requiredName() })}
        submitOnBack={canEdit}
        navigationPermitRef={permit}
        onSubmit={save}
      >
        <AppErrorMessage error={failure} visible={failure !== null} />
        <AppFormField
          name="name"
          iconName="location-on"
          placeholder={i18n.t('form.zoneName')}
          editable={canEdit}
        />
      </AppForm>
    </AppScreen>
  );
}

interface MenuProps {
  zone: ZoneRecord;
  deletion: Deletion;
  onDeleted: () => void;
}

function ZoneMenu({ zone, deletion: { request, loading }, onDeleted }: MenuProps) {
  const [isOpen, setOpen] = useState(false);
  const label = i18n.t('confirm.deleteZoneTilte');
  async function remove() {
    if ((await request(zone.pk)).ok) onDeleted();
  }
  return (
    <>
      <AppIconButton
        name="more-vert"
        accessibilityLabel={i18n.t('home.zoneActionsTitle')}
        busy={loading}
        onPress={() => setOpen(true)}
      />
      <AppActionSheet
        visible={isOpen}
        onClose={() => setOpen(false)}
        title={zone.name}
        cancelLabel={i18n.t('public.cancel')}
        actions={[
          {
            label,
            destructive: true,
            disabled: loading,
            onPress: () =>
              void AppAlert2B(label, i18n.t('confirm.deleteZone'), () => void remove()),
          },
        ]}
      />
    </>
  );
}
