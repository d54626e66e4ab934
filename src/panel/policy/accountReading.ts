import { familyApi } from '../../core/api/endpoints/familyApi';
import { sceneApi } from '../../core/api/endpoints/sceneApi';
import { FORBIDDEN, isAccessRefused } from '../../core/api/http';
import type { ApiResponse } from '../../core/api/response';
import { liveHome } from '../../core/family/liveHome';
import { idText, sameID } from '../../core/model/records';
import type { Family, FamilySummary } from '../../core/model/types';
import { isValidFamilyList } from '../../core/model/validate';
import { featureAllowed, homeAllowed } from '../../core/panel/policy';
import { panelRuntime } from '../../core/panel/panelRuntime';
import type { PanelPolicy, PanelRuntimeSnapshot } from '../../core/panel/types';
import { sceneRecords } from '../../scenes/sceneRecords';
import type { Claim } from './claims';
import { readHomeScenes } from './readHomeScenes';

/** Why a reading brought nothing. A missing answer says nothing about what the account may see. */
const unread = (reply: ApiResponse) =>
  new Error(reply.ok || isAccessRefused(reply) ? 'PANEL_SCOPE' : 'PANEL_UNREACHABLE');

export async function readHomes({ isCurrent, hold }: Claim): Promise<FamilySummary[]> {
  const reply = await hold(familyApi.getFamilyList({ panelOwnerCurrent: isCurrent }));
  if (!reply.ok || !isValidFamilyList(reply.data)) throw unread(reply);
  return reply.data;
}

/** A home with its rights, and the moment of the live home in which it was asked for. */
export interface HomeReading {
  home: Family;
  askedAt: number;
}

/** Null when the service refuses the home. */
export async function readHome(
  { isCurrent, hold }: Claim,
  homeID: string,
): Promise<HomeReading | null> {
  const read = async () => {
    const askedAt = liveHome.moment();
    const options = { panelOwnerCurrent: isCurrent };
    return { askedAt, reply: await hold(familyApi.getFamilyDeep(homeID, options)) };
  };
  const first = await read();
  // Another reading of the same home has overtaken this one, which is therefore repeated.
  const { askedAt, reply } = first.reply.stale ? await read() : first;
  if (isAccessRefused(reply)) return null;
  if (!reply.ok || !sameID(reply.data.pk, homeID)) throw unread(reply);
  return { home: reply.data, askedAt };
}

type SceneFields = Pick<
  PanelRuntimeSnapshot,
  'availableSceneIDs' | 'sceneError' | 'scenePermission'
>;

/** Which scenes the configured home has. What could not be learned takes none away. */
export async function readSceneIDs(
  { isCurrent, hold }: Claim,
  config: PanelPolicy,
  reading: HomeReading | null,
): Promise<SceneFields> {
  const { homeID } = config;
  if (homeID === null || !featureAllowed(config, 'scenes')) {
    return { availableSceneIDs: [], sceneError: false, scenePermission: false };
  }
  // A refusal has the home read anew, and that would ask for its scenes again, for ever.
  const reply =
    reading?.home.permission?.edit === false
      ? FORBIDDEN
      : await hold(readHomeScenes(sceneApi, homeID, undefined, isCurrent));
  if (reply.ok) {
    sceneRecords.take(reply.data);
    const availableSceneIDs = reply.data.map(({ pk }) => String(pk));
    return { availableSceneIDs, sceneError: false, scenePermission: false };
  }
  const scenePermission = reply.status === 403;
  const { config: held, availableSceneIDs: known } = panelRuntime.getSnapshot();
  const isKnown = !scenePermission && sameID(held?.homeID, homeID);
  return { availableSceneIDs: isKnown ? known : [], sceneError: true, scenePermission };
}

/** Of the homes that the policy allows: the one shown before, else the first. */
export function chooseHome(policy: PanelPolicy, homes: readonly FamilySummary[]): string | null {
  const allowed = homes.filter(({ pk }) => homeAllowed(policy, pk));
  const shown = allowed.find(({ pk }) => sameID(pk, policy.homeID));
  return idText((shown ?? allowed[0])?.pk);
}

/** The home on the wall, and what it is called: it may be lost while the panel is off. */
export const nameHome = <ID extends string | null>(
  homeID: ID,
  homes: readonly FamilySummary[],
) => ({
  homeID,
  homeName: homes.find(({ pk }) => sameID(pk, homeID))?.name,
});
