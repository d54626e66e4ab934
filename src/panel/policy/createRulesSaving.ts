import { runtimeConfig } from '../../core/config/runtimeConfig';
import { sameID } from '../../core/model/records';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { voiceEntitled } from '../../core/panel/policy';
import type { PanelPolicy, PanelRuntimeSnapshot } from '../../core/panel/types';
import { createQueue } from '../../core/shapes/queue';
import { panelCameraRepository } from '../../media/cameras/panelCameraRepository';
import {
  chooseHome,
  type HomeReading,
  nameHome,
  readHome,
  readHomes,
  readSceneIDs,
} from './accountReading';
import { type Claim, denied } from './claims';
import type { Kept } from './panelStorage';

/** What the administrator saves: the rules, and the cameras of earlier versions to take over. */
export interface NewRules {
  policy: PanelPolicy;
  legacyKeys: readonly string[];
  /** The home that gets the cameras. */
  importHomeID: string | null;
}

/** What the wall is to show under new rules. */
interface SavedRules {
  /** Null when they leave no home. */
  reading: HomeReading | null;
  state: Partial<PanelRuntimeSnapshot>;
}

/** Writes down what a wall panel may show, one policy after another. */
export function createRulesSaving(kept: Kept<PanelPolicy>) {
  const writes = createQueue();

  const inTurn = (write: typeof kept.write, policy: PanelPolicy, { isCurrent, hold }: Claim) =>
    hold(
      writes.run(async () => {
        if (!isCurrent()) throw denied('stale-owner');
        await write(policy);
      }),
    );

  async function importCameras(
    mine: Claim,
    legacyKeys: readonly string[],
    confirmedHomeID: string,
  ): Promise<void> {
    if (!(await readHome(mine, confirmedHomeID))) throw new Error('PANEL_SCOPE');
    const owner = { ...panelRuntime.captureAdmin(), confirmedHomeID };
    const { ok } = await panelCameraRepository.migrate(confirmedHomeID, legacyKeys, owner);
    if (!ok) throw new Error('CAMERA_MIGRATION');
  }

  return {
    /** Resolves when nothing is being written any more. */
    settled: () => writes.settled(),

    /** For what the panel finds out itself: a full storage takes no home off the wall. */
    keep: (policy: PanelPolicy, mine: Claim) => inTurn(kept.keep, policy, mine),

    /** Reads all that the rules open before it writes them, and leaves the wall as it is. */
    async save(mine: Claim, { policy, legacyKeys, importHomeID }: NewRules): Promise<SavedRules> {
      const accessibleHomes = await readHomes(mine);
      const homeID = chooseHome(policy, accessibleHomes);
      const config = { ...policy, ...nameHome(homeID, accessibleHomes) };
      const reading = homeID === null ? null : await readHome(mine, homeID);
      if (homeID !== null && !reading) throw new Error('PANEL_SCOPE');
      const scenes = await readSceneIDs(mine, config, reading);
      if (legacyKeys.length > 0) {
        const isKnown = accessibleHomes.some(({ pk }) => sameID(pk, importHomeID));
        if (!isKnown || importHomeID === null) throw new Error('PANEL_SCOPE');
        await importCameras(mine, legacyKeys, importHomeID);
      }
      await inTurn(kept.write, config, mine);
      const entitled = voiceEntitled(runtimeConfig.getSnapshot());
      const state = { ...scenes, config, accessibleHomes, voiceEntitled: entitled };
      return { reading, state };
    },
  };
}
