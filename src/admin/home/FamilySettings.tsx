import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import * as v from 'valibot';
import { familyApi } from '../../core/api/endpoints/familyApi';
import { useApi } from '../../core/api/useApi';
import { liveHome } from '../../core/family/liveHome';
import { useFamilyOperations } from '../../core/family/SelectedFamilyProvider';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { sameID } from '../../core/model/records';
import type { FamilyPermission, FamilySummary, ResourceId } from '../../core/model/types';
import type { RouteParams } from '../../core/routes';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { appendFile, type PickedFile } from '../../platform/filePart';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { AppActionSheet } from '../../ui/dialogs/AppActionSheet';
import { AppCircleImagePickerField } from '../../ui/form/AppCircleImagePickerField';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppForm } from '../../ui/form/AppForm';
import { AppFormField } from '../../ui/form/AppFormField';
import type { FormActions } from '../../ui/form/formSubmission';
import { permitNextLeave, type NavigationPermit } from '../../ui/form/leaveGuard';
import { requiredName } from '../../ui/form/requiredText';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { AppText } from '../../ui/text/AppText';
import { ClosedScreen } from '../ClosedScreen';
import type { Deletion } from '../deletion';
import { useWayOut } from '../useWayOut';
import { FamilyMembers } from './members/FamilyMembers';

type Home = FamilySummary & { permission: FamilyPermission };

/** Makes a home, or shows what can be changed about the one on the screen. */
export function FamilySettings() {
  const { familyPK } = useRoute<RouteProp<RouteParams, 'FamilySettings'>>().params;
  const home = useSelectedFamily((family): Home | null =>
    family && sameID(family.pk, familyPK)
      ? {
          pk: family.pk,
          name: family.name,
          family_pic: family.family_pic,
          permission: family.permission ?? {},
        }
      : null,
  );
  if (familyPK === null) return <HomeForm key="new" home={null} />;
  if (home) return <HomeForm key={home.pk} home={home} />;
  return <ClosedScreen title={i18n.t('home.home')} />;
}

interface HomeValues {
  name: string;
  familyPic: string | PickedFile;
}

function HomeForm({ home }: { home: Home | null }) {
  const styles = useThemedStyles(makeStyles);
  const wayOut = useWayOut();
  const [permit] = useState<NavigationPermit>(() => ({ current: false }));
  const creation = useApi(familyApi.createFamily);
  const change = useApi(familyApi.updateFamily);
  const ending = useApi(familyApi.deleteFamily);
  const failure = creation.errorMessage ?? change.errorMessage ?? ending.errorMessage;
  const canEdit = home === null || home.permission.edit === true;

  async function save({ name, familyPic }: HomeValues, { markSubmitSucceeded }: FormActions) {
    const body = new FormData();
    body.append('name', name.trim());
    const isPicked = typeof familyPic !== 'string';
    if (isPicked) await appendFile(body, 'family_pic', familyPic);
    else if (home === null) body.append('family_pic', '');
    if (home === null) {
      const reply = await creation.request(body);
      if (!reply.ok) return;
      markSubmitSucceeded();
      wayOut.toNewTabs();
      return;
    }
    await liveHome.confirmed();
    if (liveHome.getSnapshot().family?.permission?.edit !== true) return;
    if (!(await change.request(home.pk, body)).ok) return;
    markSubmitSucceeded();
    wayOut.toNewTabs();
  }

  return (
    <AppScreen>
      <AppHeader
        back
        title={home?.name ?? i18n.t('home.familyCreate')}
        right={
          home && (home.permission.delete || home.permission.leave) ? (
            <HomeMenu home={home} ending={ending} onGone={() => permitNextLeave(permit)} />
          ) : null
        }
      />
      <AppForm
        initialValues={{ name: home?.name ?? '', familyPic: home?.family_pic ?? '' }}
        validationSchema={v.object({ name: requiredName() })}
        submitOnBack={canEdit}
        navigationPermitRef={permit}
        onSubmit={save}
      >
        <AppErrorMessage error={failure} visible={failure !== null} />
        <View style={styles.card}>
          <AppCircleImagePickerField
            name="familyPic"
            size={88}
            disabled={!canEdit}
            accessibilityLabel={i18n.t('home.familyPhotoEdit')}
          />
          <AppText role="heading" aria-level={2} style={styles.title}>
            {i18n.t('home.familyDetailsTitle')}
          </AppText>
          <AppText style={styles.subtitle}>{i18n.t('home.familyDetailsSubtitle')}</AppText>
          <AppFormField
            name="name"
            iconName="family-restroom"
            placeholder={i18n.t('form.familyName')}
            editable={canEdit}
          />
        </View>
        {home && canEdit ? <FamilyMembers key={home.pk} familyPK={home.pk} /> : null}
      </AppForm>
    </AppScreen>
  );
}

const ENDINGS: readonly {
  permission: 'leave' | 'delete';
  title: PlainTextKey;
  question: PlainTextKey;
}[] = [
  {
    permission: 'leave',
    title: 'confirm.leaveFamilyTitle',
    question: 'confirm.leaveFamily',
  },
  {
    permission: 'delete',
    title: 'confirm.deleteFamilyTitle',
    question: 'confirm.deleteFamily',
  },
];

interface MenuProps {
  home: Home;
  ending: Deletion;
  onGone: () => void;
}

/** Leaves the home, or deletes it with everything in it: the service knows which. */
function HomeMenu({ home, ending: { request, loading }, onGone }: MenuProps) {
  const [isOpen, setOpen] = useState(false);
  const { clearSelectedFamily } = useFamilyOperations();
  const wayOut = useWayOut();

  async function end(pk: ResourceId, permission: 'leave' | 'delete') {
    await liveHome.confirmed();
    const { family } = liveHome.getSnapshot();
    if (!sameID(family?.pk, pk) || family?.permission?.[permission] !== true) return;
    if (!(await request(pk)).ok) return;
    await clearSelectedFamily();
    onGone();
    wayOut.toNewTabs();
  }

  return (
    <>
      <AppIconButton
        name="more-vert"
        accessibilityLabel={i18n.t('accessibility.moreOptions')}
        accessibilityState={{ busy: loading }}
        onPress={() => setOpen(true)}
      />
      <AppActionSheet
        visible={isOpen}
        onClose={() => setOpen(false)}
        title={home.name}
        cancelLabel={i18n.t('public.cancel')}
        actions={ENDINGS.filter(({ permission }) => home.permission[permission] === true).map(
          ({ permission, title, question }) => ({
            label: i18n.t(title),
            destructive: true,
            disabled: loading,
            onPress: () =>
              void AppAlert2B(i18n.t(title), i18n.t(question), () => void end(home.pk, permission)),
          }),
        )}
      />
    </>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      padding: space.large,
      gap: space.tiny,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    title: {
      marginTop: space.small,
      fontFamily: font.bold,
      fontSize: textSize.body,
      textAlign: 'center',
    },
    subtitle: {
      marginBottom: space.medium,
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
