import { buildConfig } from '../../core/config/buildConfig';
import { idText } from '../../core/model/records';
import { featureAllowed } from '../../core/panel/policy';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { storage } from '../../core/storage/storage';
import { randomUUID } from '../../platform/randomId';
import { createCameraRepository } from './createCameraRepository';

/** The cameras on this tablet. Anywhere but on a wall panel it refuses everything. */
export const panelCameraRepository = createCameraRepository({
  metadata: storage.data,
  secrets: storage.secure,
  uuid: randomUUID,
  brand: buildConfig.extra.app_name,
  owns(homeID, owner, admin, confirmed) {
    const { adminUnlocked, config, foreground, sleeping, status } = panelRuntime.getSnapshot();
    if (!panelRuntime.owns(owner, admin) || !foreground || sleeping) return false;
    if (confirmed) {
      return (
        adminUnlocked && 'confirmedHomeID' in owner && owner.confirmedHomeID === idText(homeID)
      );
    }
    return (
      status === 'ready' && featureAllowed(config, 'cameras') && config?.homeID === idText(homeID)
    );
  },
});
