import { sameID } from '../../core/model/records';
import { featureAllowed, homeAccessible, homeAllowed } from '../../core/panel/policy';
import type { PanelOwner, PanelRuntimeSnapshot } from '../../core/panel/types';
import type { SessionSnapshot } from '../../core/session/createSessionController';

/** For whom the music plays: taken once, when the signed-in screens are built. */
export interface MusicScope extends PanelOwner {
  readonly homeID: string | null;
}

function scopeCurrent(
  panel: PanelRuntimeSnapshot,
  session: SessionSnapshot,
  { sessionGeneration, policyGeneration, homeID }: MusicScope,
): boolean {
  return (
    panel.enabled &&
    panel.status === 'ready' &&
    session.status === 'authenticated' &&
    session.generation === sessionGeneration &&
    panel.sessionGeneration === sessionGeneration &&
    panel.policyGeneration === policyGeneration &&
    panel.config?.homeID === homeID &&
    sameID(panel.family?.pk, homeID) &&
    homeAllowed(panel.config, homeID) &&
    homeAccessible(panel, homeID)
  );
}

/** Asks nothing of the panel's rules, which may be on their way: what was allowed until now plays on. */
const isInUse = ({ foreground, sleeping }: PanelRuntimeSnapshot) => foreground && !sleeping;

type Rule = (panel: PanelRuntimeSnapshot, session: SessionSnapshot, scope: MusicScope) => boolean;

/** The sound may stay loaded. */
export const musicOwnerCurrent: Rule = (panel, session, scope) =>
  scopeCurrent(panel, session, scope) && featureAllowed(panel.config, 'music');

/** Music may sound now. */
export const musicCanUse: Rule = (panel, session, scope) =>
  musicOwnerCurrent(panel, session, scope) && isInUse(panel);

/** The voice assistant may use the audio now. It does not need the music. */
export const voiceCanUse: Rule = (panel, session, scope) =>
  scopeCurrent(panel, session, scope) &&
  featureAllowed(panel.config, 'voice') &&
  panel.voiceEntitled &&
  isInUse(panel);
