import { type RouteProp, useRoute } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import * as v from 'valibot';
import { familyApi } from '../../core/api/endpoints/familyApi';
import { useWrite } from '../../core/api/useWrite';
import { liveHome } from '../../core/family/liveHome';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import { sameID } from '../../core/model/records';
import type { FamilyPermission, FamilySummary, ResourceId } from '../../core/model/types';
import { isValidFamilySummary } from '../../core/model/validate';
import type { RouteParams } from '../../core/routes';
import { useFamilyOperations } from '../../core/selection/SelectedFamilyProvider';
import { useOwnHome } from '../../home/useOwnHome';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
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
import { enteredHome, type HomeValues } from './enteredHome';
import { FamilyMembers } from './members/FamilyMembers';

type Home = FamilySummary & { permission: FamilyPermission };

/** Makes a home, or shows what can be changed about the one on the screen. */
export function FamilySettings() {
  const { familyPK } = useRoute<RouteProp<RouteParams, 'FamilySettings'>>().params;
  return familyPK === null ? <HomeForm home={null} /> : <SelectedHome familyPK={familyPK} />;
}

function SelectedHome({ familyPK }: { familyPK: ResourceId }) {
  useOwnHome();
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
  if (home) return <HomeForm key={home.pk} home={home} />;
  return <ClosedScreen title={i18n.t('home.home')} />;
}

/** Whether the user may do that, by what is known now of the home on the screen. */
function mayDo(pk: ResourceId | undefined, what: 'edit' | 'leave' | 'delete'): boolean {
  const { family } = liveHome.getSnapshot();
  return sameID(family?.pk, pk) && family?.permission?.[what] === true;
}

function HomeForm({ home }: { home: Home | null }) {
  const styles = useThemedStyles(makeStyles);
  const wayOut = useWayOut();
  const { loadFamily } = useFamilyOperations();
  /** A try whose answer got lost may have made the home, by this name. */
  const firstName = useRef<string>(undefined);
  const [initial] = useState({ name: home?.name ?? '', familyPic: home?.family_pic ?? '' });
  const [permit] = useState<NavigationPermit>(() => ({ current: false }));
  const creation = useWrite(familyApi.createFamily, { action: i18n.t('home.familyCreate') });
  const change = useWrite(familyApi.updateFamily, {
    action: i18n.t('home.familyDetailsTitle'),
    name: home?.name,
    isAllowed: () => mayDo(home?.pk, 'edit'),
  });
  const way = home?.permission.leave ? 'leave' : 'delete';
  const ending = useWrite(familyApi.deleteFamily, {
    action: i18n.t(ENDINGS[way].title),
    name: home?.name,
    isAllowed: () => mayDo(home?.pk, way),
  });
  const failure = creation.errorMessage ?? change.errorMessage ?? ending.errorMessage;
  const canEdit = home === null || home.permission.edit === true;

  async function save(values: HomeValues, { markSubmitSucceeded }: FormActions) {
    const entered = enteredHome(values, initial.name);
    firstName.current ??= entered.name;
    const reply = await (home
      ? change.request(home.pk, entered.change)
      : creation.request({
          name: entered.name,
          firstName: firstName.current,
          body: await entered.newHome(),
          change: entered.change,
        }));
    if (!reply.ok) return;
    markSubmitSucceeded();
    const areOpen = wayOut.toNewTabs();
    // Whoever makes a home wants to furnish it: rooms and devices go into the one on the screen.
    if (areOpen && !home && isValidFamilySummary(reply.data)) void loadFamily(reply.data);
  }

  return (
    <AppScreen>
      <AppHeader
        back
        title={home?.name ?? i18n.t('home.familyCreate')}
        right={
          home && (home.permission.delete || home.permission.leave) ? (
            <HomeMenu
              home={home}
              way={way}
              ending={ending}
              onGone={() => permitNextLeave(permit)}
            />
          ) : null
        }
      />
      <AppForm
        initialValues={initial}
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

/** Who may leave a home may not delete it. */
const ENDINGS: Record<'leave' | 'delete', { title: PlainTextKey; question: PlainTextKey }> = {
  leave: { title: 'confirm.leaveFamilyTitle', question: 'confirm.leaveFamily' },
  delete: { title: 'confirm.deleteFamilyTitle', question: 'confirm.deleteFamily' },
};

interface MenuProps {
  home: Home;
  way: keyof typeof ENDINGS;
  ending: Deletion;
  onGone: () => void;
}

/** Leaves the home, or deletes it with everything in it: the service knows which. */
function HomeMenu({ home, way, ending: { request, loading }, onGone }: MenuProps) {
  const [isOpen, setOpen] = useState(false);
  const { clearSelectedFamily, getSelectedFamilySnapshot } = useFamilyOperations();
  const wayOut = useWayOut();
  const title = i18n.t(ENDINGS[way].title);

  async function end() {
    if (!(await request(home.pk)).ok) return;
    // The app may have found out by itself, and have opened another home.
    if (sameID(getSelectedFamilySnapshot().selectedFamily?.pk, home.pk)) {
      await clearSelectedFamily();
    }
    onGone();
    wayOut.toNewTabs();
  }

  return (
    <>
      <AppIconButton
        name="more-vert"
        accessibilityLabel={i18n.t('accessibility.moreOptions')}
        busy={loading}
        onPress={() => setOpen(true)}
      />
      <AppActionSheet
        visible={isOpen}
        onClose={() => setOpen(false)}
        title={home.name}
        cancelLabel={i18n.t('public.cancel')}
        actions={[
          {
            label: title,
            destructive: true,
            disabled: loading,
            onPress: () => void AppAlert2B(title, i18n.t(ENDINGS[way].question), () => void end()),
          },
        ]}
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
