import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelectedFamily } from '../../../core/family/useLiveHome';
import { sameID } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import type { RouteParams } from '../../../core/routes';
import { useOwnHome } from '../../../home/useOwnHome';
import { row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { font, radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppIconButton } from '../../../ui/buttons/AppIconButton';
import { AppSwitch } from '../../../ui/buttons/AppSwitch';
import { AppAlert2B } from '../../../ui/dialogs/alerts';
import { AppActionSheet } from '../../../ui/dialogs/AppActionSheet';
import { AppErrorMessage } from '../../../ui/form/AppErrorMessage';
import { SettingsSection } from '../../../ui/settings/SettingsSection';
import { AppRequestState } from '../../../ui/state/AppRequestState';
import { ReadState } from '../../../ui/state/ReadState';
import { AppHeader } from '../../../ui/surface/AppHeader';
import { AppScreen } from '../../../ui/surface/AppScreen';
import { PageColumn } from '../../../ui/surface/PageColumn';
import { AppAvatar } from '../../../ui/text/AppAvatar';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { ClosedScreen } from '../../ClosedScreen';
import { AccessCard } from './AccessCard';
import { type Member, nameOf, roleOf } from './memberRecords';
import { useMember } from './useMember';

/** What one member may do in the home. */
export function AccessManagement() {
  const { familyPK, memberPK, edit } =
    useRoute<RouteProp<RouteParams, 'AccessManagement'>>().params;
  useOwnHome();
  const isSelected = useSelectedFamily((home) => sameID(home?.pk, familyPK));
  if (isSelected) return <MemberAccess memberPK={memberPK} edit={edit === true} />;
  return <ClosedScreen title={i18n.t('home.accessManagement')} />;
}

function MemberAccess({ memberPK, edit }: { memberPK: ResourceId; edit: boolean }) {
  const styles = useThemedStyles(makeStyles);
  const access = useMember(memberPK, edit);
  const { member, isUnverified, mayEdit, read } = access;
  const { data } = member;
  return (
    <AppScreen>
      <AppHeader
        back
        title={i18n.t('home.accessManagement')}
        subtitle={data ? nameOf(data.user) : null}
        right={
          data && mayEdit ? (
            <MemberMenu member={data} disabled={access.isLocked} onRemove={access.remove} />
          ) : null
        }
      />
      <PageColumn>
        {data ? <MemberHead member={data} /> : null}
        {data ? <RoleSwitch member={data} access={access} /> : null}
        <AppErrorMessage error={access.error} visible={access.error !== null} />
        {isUnverified && !access.isChangingRole ? (
          <AppRequestState
            compact
            state="error"
            title={i18n.t('home.memberRoleCheckTitle')}
            message={i18n.t('home.memberRoleCheckMessage')}
            retryLabel={i18n.t('home.memberRoleCheckAction')}
            onRetry={() => void read()}
          />
        ) : null}
        {isUnverified ? null : <ReadState of={{ ...member, retry: read }} />}
        {data?.is_admin ? (
          <View style={styles.note}>
            <AppIcon name="verified-user" size={20} color={styles.noteText.color} />
            <AppText style={styles.noteText}>{i18n.t('home.familyAdminNote')}</AppText>
          </View>
        ) : null}
        {data && !data.is_admin ? <RoomLevels access={access} /> : null}
        {data ? (
          <AppText style={styles.subtitle}>{i18n.t('home.permissionsSaveNote')}</AppText>
        ) : null}
      </PageColumn>
    </AppScreen>
  );
}

type Access = ReturnType<typeof useMember>;

function MemberHead({ member }: { member: Member }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.head}>
      <AppAvatar uri={member.user.profile_pic} size={56} />
      <View style={styles.texts}>
        <AppText style={styles.title}>{nameOf(member.user) || roleOf(member)}</AppText>
        <AppText style={styles.subtitle}>{roleOf(member)}</AppText>
      </View>
    </View>
  );
}

function RoleSwitch({ member, access }: { member: Member; access: Access }) {
  const styles = useThemedStyles(makeStyles);
  const ask = (isAdmin: boolean) =>
    AppAlert2B(
      i18n.t(isAdmin ? 'confirm.makeAdminTitle' : 'confirm.removeAdminTitle'),
      i18n.t(isAdmin ? 'confirm.makeAdmin' : 'confirm.removeAdmin'),
      () => void access.setAdmin(isAdmin),
    );
  return (
    <SettingsSection title={i18n.t('home.memberRoleTitle')}>
      <View style={styles.role}>
        <View style={styles.texts}>
          <AppText style={styles.title}>{i18n.t('home.familyAdmin')}</AppText>
          <AppText style={styles.subtitle}>{i18n.t('home.familyAdminSubtitle')}</AppText>
        </View>
        <AppSwitch
          value={member.is_admin}
          disabled={access.isLocked}
          loading={access.isChangingRole}
          onPress={ask}
          accessibilityLabel={i18n.t('home.familyAdmin')}
          accessibilityHint={i18n.t('home.familyAdminSubtitle')}
        />
      </View>
    </SettingsSection>
  );
}

function RoomLevels({ access }: { access: Access }) {
  const styles = useThemedStyles(makeStyles);
  const { rooms } = access;
  const { data } = rooms;
  return (
    <View style={styles.rooms}>
      <View>
        <AppText role="heading" aria-level={2} style={styles.title}>
          {i18n.t('home.zonePermissionsTitle')}
        </AppText>
        <AppText style={styles.subtitle}>{i18n.t('home.zonePermissionsSubtitle')}</AppText>
      </View>
      <ReadState compact of={rooms} />
      {data?.length === 0 ? (
        <AppRequestState compact state="empty" message={i18n.t('requestState.zonesEmpty')} />
      ) : null}
      {data?.length ? (
        <SettingsSection>
          {data.map((room) => (
            <AccessCard
              key={room.pk}
              memberPK={access.memberPK}
              access={room}
              disabled={access.areRoomsLocked}
              whileChanging={access.whileChangingRoom}
            />
          ))}
        </SettingsSection>
      ) : null}
    </View>
  );
}

interface MenuProps {
  member: Member;
  disabled: boolean;
  onRemove: () => Promise<void>;
}

function MemberMenu({ member, disabled, onRemove }: MenuProps) {
  const { theme } = useActiveTheme();
  const [isOpen, setOpen] = useState(false);
  const ask = () =>
    AppAlert2B(
      i18n.t('confirm.removeMemberTitle'),
      i18n.t('confirm.removeMember'),
      () => void onRemove(),
    );
  return (
    <>
      <AppIconButton
        name="more-vert"
        color={theme.accent}
        accessibilityLabel={i18n.t('accessibility.moreOptions')}
        disabled={disabled}
        onPress={() => setOpen(true)}
      />
      <AppActionSheet
        visible={isOpen}
        onClose={() => setOpen(false)}
        title={nameOf(member.user)}
        cancelLabel={i18n.t('public.cancel')}
        actions={[
          {
            label: i18n.t('home.removeFromFamily'),
            destructive: true,
            disabled,
            onPress: () => void ask(),
          },
        ]}
      />
    </>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    head: {
      padding: space.large,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.large,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    texts: { flex: 1 },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    subtitle: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    role: {
      padding: 14,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    note: {
      padding: space.large,
      flexDirection: row(),
      gap: space.medium,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    noteText: { flex: 1, color: theme.textSecondary, textAlign: textStart() },
    rooms: { gap: space.medium },
  });
