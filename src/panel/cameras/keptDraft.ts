import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import type { PanelOwner } from '../../core/panel/types';

/** Whose form it is: a camera's, or that of a new one. */
export interface CameraPlace {
  homeID: ResourceId;
  cameraID: ResourceId | null;
  /** The administrator who opened it. */
  owner: PanelOwner;
}

interface Draft extends CameraPlace {
  name: unknown;
  url: unknown;
}

/** An address may hold a password: it waits in memory alone, and behind the PIN. */
let kept: Draft | null = null;

/** What was typed when the panel locked itself. What somebody left on purpose is gone. */
export function keepDraft(draft: Draft): void {
  if (!panelRuntime.owns(draft.owner, true)) kept = draft;
}

/** Hands it out once, to whoever opens the same form in the same session. */
export function takeDraft({ homeID, cameraID, owner }: CameraPlace): Draft | null {
  const draft = kept;
  kept = null;
  const isSame =
    sameID(draft?.homeID, homeID) &&
    String(draft?.cameraID) === String(cameraID) &&
    draft?.owner.sessionGeneration === owner.sessionGeneration;
  return isSame ? draft : null;
}
