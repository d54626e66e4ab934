import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import type { ApiReply } from '../../../core/api/apiBinding';
import { accessApi } from '../../../core/api/endpoints/accessApi';
import { memberApi } from '../../../core/api/endpoints/memberApi';
import { useWrite } from '../../../core/api/useWrite';
import { useApiResource } from '../../../core/api/useApiResource';
import type { ResourceId } from '../../../core/model/types';
import { insist } from '../../../core/shapes/retry';
import { useInteractionOwnerActive } from '../../../devices/interaction/useScreenInFront';
import { i18n } from '../../../i18n/i18n';
import { checkMember, isAccessList, nameOf } from './memberRecords';

const neverEmpty = () => false;

/** After a change of which nobody knows whether it was made: the line may be dead for seconds. */
const readUntilAnswered = (read: () => Promise<ApiReply>) =>
  insist(async () => {
    const { ok, cancelled, status } = await read();
    if (!ok && !cancelled && !status) throw new Error('No answer');
  });

/**
 * A member and what they may do, read afresh whenever the screen is looked at again. Role, rooms and
 * removal lock each other, and each moves only when the service has been read again.
 */
export function useMember(memberPK: ResourceId, edit: boolean) {
  const navigation = useNavigation();
  const isActive = useInteractionOwnerActive();
  const [validate] = useState(() => checkMember(memberPK));
  const member = useApiResource(memberApi.getMember, { validate, isEmpty: neverEmpty });
  const rooms = useApiResource(accessApi.getAccessList, { validate: isAccessList });
  const name = member.data ? nameOf(member.data.user) : undefined;
  const role = useWrite(memberApi.updateMember, { action: i18n.t('home.memberRoleTitle'), name });
  const removal = useWrite(memberApi.deleteMember, {
    action: i18n.t('home.removeFromFamily'),
    name,
  });
  /** The service took a role that no reading has shown yet. */
  const [isUnverified, setUnverified] = useState(false);
  const [wantedRole, setWantedRole] = useState<boolean>();
  const [changingRooms, setChangingRooms] = useState(0);
  const roomReadings = useRef(0);

  const { request: readMember, cancel: cancelMember } = member;
  const { request: readRooms, cancel: cancelRooms } = rooms;
  const isAdmin = member.data?.is_admin;

  async function read() {
    const reply = await readMember(memberPK);
    if (reply.ok) setUnverified(false);
    return reply;
  }

  useEffect(() => {
    if (!isActive) return undefined;
    void readMember(memberPK).then(({ ok }) => ok && setUnverified(false));
    return cancelMember;
  }, [isActive, memberPK, readMember, cancelMember]);
  useEffect(() => {
    if (!isActive || isAdmin !== false) return undefined;
    roomReadings.current += 1;
    void readRooms(memberPK);
    return cancelRooms;
  }, [isActive, isAdmin, memberPK, readRooms, cancelRooms]);

  const mayEdit = edit && isActive && member.data?.permission?.edit === true;
  const isBusy = role.loading || removal.loading || member.refreshing || member.loading;
  const isLocked = !mayEdit || isBusy || isUnverified || member.errorMessage !== null;

  async function setAdmin(is_admin: boolean) {
    setWantedRole(is_admin);
    const { ok, cancelled } = await role.request(memberPK, { is_admin });
    if (cancelled) return;
    setUnverified(ok);
    await readUntilAnswered(read);
  }

  async function whileChangingRoom(change: () => Promise<ApiReply>): Promise<ApiReply> {
    const readings = roomReadings.current;
    setChangingRooms((count) => count + 1);
    const reply = await change();
    setChangingRooms((count) => count - 1);
    // After a sleep nobody knows whether the list was read before the change or after it.
    const isKnown = reply.ok && roomReadings.current === readings;
    if (!isKnown && !reply.cancelled) void readUntilAnswered(() => readRooms(memberPK));
    return reply;
  }

  async function remove() {
    if ((await removal.request(memberPK)).ok && navigation.isFocused()) navigation.goBack();
  }

  return {
    memberPK,
    member,
    rooms,
    mayEdit,
    isUnverified,
    isChangingRole: role.loading || member.refreshing,
    areRoomsLocked: isLocked || rooms.refreshing || rooms.errorMessage !== null,
    isLocked: isLocked || changingRooms > 0,
    error: (isAdmin === wantedRole ? null : role.errorMessage) ?? removal.errorMessage,
    read,
    setAdmin,
    remove,
    whileChangingRoom,
  };
}
