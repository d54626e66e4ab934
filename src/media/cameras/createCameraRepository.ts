import { idText, isPlainRecord, sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { panelKey } from '../../core/panel/panelKey';
import type { PanelOwner } from '../../core/panel/types';
import { createQueue } from '../../core/shapes/queue';
import type { JsonStore } from '../../core/storage/storage';
import { readLegacyCamera } from './legacyCameraStore';
import { validCameraURL } from './validCameraURL';

/** What screens see of a camera: never its address. */
export interface PanelCameraSummary {
  id: ResourceId;
  name: string;
}

export interface ListedCamera extends PanelCameraSummary {
  /** Changes with each save. */
  revision: string;
}

interface PanelCameraRecord extends PanelCameraSummary {
  /** The key under which the secure store holds the address. */
  secretRef: string;
  /** The key that an imported camera had before. */
  sourceKey?: string;
}

export interface LegacyCameraCandidate extends PanelCameraSummary {
  sourceKey: string;
}

export interface CameraMigrationResult {
  ok: boolean;
  /** The keys that were not imported. */
  failed: string[];
}

/** An administrator who may work on a home that the panel does not show. */
export interface ConfirmedOwner extends PanelOwner {
  confirmedHomeID: string;
}

export interface CameraDraft {
  /** A camera without one is new. */
  id?: ResourceId | undefined;
  name: string;
  url: string;
}

type CameraFailure =
  'PANEL_POLICY_DENIED' | 'CAMERA_STORAGE' | 'INVALID_CAMERA' | 'CAMERA_ID_COLLISION';

export class CameraRepositoryError extends Error {
  readonly code: CameraFailure;

  constructor(code: CameraFailure = 'CAMERA_STORAGE') {
    super(code);
    this.code = code;
  }
}

interface CameraRepositoryParts {
  metadata: JsonStore & { keys: () => Promise<readonly string[]> };
  secrets: JsonStore;
  uuid: () => string;
  brand: string;
  platform?: string;
  /** May this owner do it now? `confirmed`: by the home that the administrator confirmed. */
  owns: (
    homeID: ResourceId,
    owner: PanelOwner | ConfirmedOwner,
    admin: boolean,
    confirmed: boolean,
  ) => boolean;
}

const LEGACY_KEY = /^ip-camera[\w-]+$/;

function isSafeID(id: unknown): id is ResourceId {
  if (typeof id === 'number' && !(Number.isSafeInteger(id) && id >= 0)) return false;
  return /^[\w-]{1,128}$/.test(idText(id) ?? '');
}

const isName = (name: unknown): name is string => typeof name === 'string' && name.trim() !== '';

/** The cameras of each home that a wall panel serves. Their addresses lie in the secure store alone. */
export function createCameraRepository({
  metadata,
  secrets,
  uuid,
  brand,
  platform = 'android',
  owns,
}: CameraRepositoryParts) {
  const queue = createQueue();
  const listKey = (homeID: ResourceId) => panelKey(`cameras.${homeID}`, brand);
  const secretPrefix = (homeID: ResourceId) => panelKey(`${homeID}.`, brand);

  /** The panel may change at every wait: each operation asks again before it goes on. */
  function guard(
    homeID: ResourceId,
    owner: PanelOwner | ConfirmedOwner,
    kind: 'viewer' | 'admin' | 'confirmed',
  ): () => void {
    return () => {
      if (isSafeID(homeID) && owns(homeID, owner, kind !== 'viewer', kind === 'confirmed')) return;
      throw new CameraRepositoryError('PANEL_POLICY_DENIED');
    };
  }

  function isRecord(entry: unknown, homeID: ResourceId): entry is PanelCameraRecord {
    if (!isPlainRecord(entry) || 'url' in entry) return false;
    const { id, name, secretRef } = entry;
    return (
      isSafeID(id) &&
      isName(name) &&
      typeof secretRef === 'string' &&
      /^panel\.[\w.-]+$/.test(secretRef) &&
      secretRef.startsWith(secretPrefix(homeID))
    );
  }

  /** One broken entry makes the list unreadable: rewriting it would lose a camera's address. */
  async function readList(homeID: ResourceId): Promise<PanelCameraRecord[]> {
    const stored = await metadata.get(listKey(homeID));
    if (stored === null || stored === undefined) return [];
    const cameras: unknown = isPlainRecord(stored) && stored['version'] === 1 && stored['cameras'];
    if (
      !Array.isArray(cameras) ||
      !cameras.every((entry) => isRecord(entry, homeID)) ||
      new Set(cameras.map(({ id }) => idText(id))).size < cameras.length
    ) {
      throw new CameraRepositoryError();
    }
    return cameras;
  }

  const writeList = (homeID: ResourceId, cameras: PanelCameraRecord[]) =>
    metadata.set(listKey(homeID), { version: 1, cameras });

  const forget = (key: string) => secrets.remove(key).catch(() => undefined);

  async function write(
    homeID: ResourceId,
    { id: givenID, name, url }: { id?: unknown; name: unknown; url: unknown },
    check: () => void,
    sourceKey?: string,
  ): Promise<PanelCameraSummary> {
    check();
    if (!isName(name) || !validCameraURL(url, platform)) {
      throw new CameraRepositoryError('INVALID_CAMERA');
    }
    const cameras = await readList(homeID);
    check();
    const id = givenID ?? uuid();
    const existing = cameras.find((camera) => sameID(camera.id, id));
    const isAnother = givenID === undefined || (sourceKey && existing?.sourceKey !== sourceKey);
    if (existing && isAnother) throw new CameraRepositoryError('CAMERA_ID_COLLISION');
    if (!isSafeID(id)) throw new CameraRepositoryError('INVALID_CAMERA');

    const secretRef = `${secretPrefix(homeID)}${uuid()}`;
    const source = sourceKey ?? existing?.sourceKey;
    const saved = { id, name: name.trim(), secretRef, ...(source && { sourceKey: source }) };
    try {
      await secrets.set(secretRef, url.trim());
      if ((await secrets.get(secretRef)) !== url.trim()) throw new CameraRepositoryError();
      check();
      await writeList(homeID, [...cameras.filter((camera) => camera !== existing), saved]);
    } catch (error) {
      await forget(secretRef);
      throw error;
    }
    if (existing) await forget(existing.secretRef);
    check();
    return { id, name: saved.name };
  }

  async function importLegacy(homeID: ResourceId, key: string, check: () => void): Promise<void> {
    check();
    if (!LEGACY_KEY.test(key)) throw new CameraRepositoryError();
    const camera = await readLegacyCamera(metadata, secrets, key);
    if (!camera) return;
    const { id, url } = camera;
    if (!isSafeID(id)) throw new CameraRepositoryError();
    const imported = (await readList(homeID)).find(({ sourceKey }) => sourceKey === key);
    if (!imported) {
      await write(homeID, camera, check, key);
    } else if (typeof url !== 'string') {
      throw new CameraRepositoryError();
    } else if ((await secrets.get(imported.secretRef)) !== url.trim()) {
      throw new CameraRepositoryError('CAMERA_ID_COLLISION');
    }
    check();
    await metadata.remove(key);
    await forget(key);
  }

  return {
    list: (homeID: ResourceId, owner: PanelOwner): Promise<ListedCamera[]> =>
      queue.run(async () => {
        const check = guard(homeID, owner, 'viewer');
        check();
        const cameras = await readList(homeID);
        check();
        return cameras.map(({ id, name, secretRef }) => ({ id, name, revision: secretRef }));
      }),

    url: (
      homeID: ResourceId,
      cameraID: ResourceId,
      owner: PanelOwner,
      admin = false,
    ): Promise<string> =>
      queue.run(async () => {
        const check = guard(homeID, owner, admin ? 'admin' : 'viewer');
        check();
        const camera = (await readList(homeID)).find(({ id }) => sameID(id, cameraID));
        if (!camera) throw new CameraRepositoryError();
        const address = await secrets.get(camera.secretRef);
        check();
        if (!validCameraURL(address, platform)) throw new CameraRepositoryError();
        return address;
      }),

    /** A saved camera moves to the end of the list. */
    save: (homeID: ResourceId, camera: CameraDraft, owner: PanelOwner) =>
      queue.run(() => write(homeID, camera, guard(homeID, owner, 'admin'))),

    remove: (homeID: ResourceId, cameraID: ResourceId, owner: PanelOwner): Promise<void> =>
      queue.run(async () => {
        const check = guard(homeID, owner, 'admin');
        check();
        const cameras = await readList(homeID);
        check();
        const camera = cameras.find(({ id }) => sameID(id, cameraID));
        if (camera) await secrets.remove(camera.secretRef);
        check();
        await writeList(
          homeID,
          cameras.filter((other) => other !== camera),
        );
        check();
      }),

    /** The cameras of earlier versions that can be imported. Broken ones are left out. */
    legacy: (homeID: ResourceId, owner: ConfirmedOwner): Promise<LegacyCameraCandidate[]> =>
      queue.run(async () => {
        const check = guard(homeID, owner, 'confirmed');
        check();
        const candidates: LegacyCameraCandidate[] = [];
        for (const sourceKey of (await metadata.keys()).filter((key) => LEGACY_KEY.test(key))) {
          const { id, name, url } = (await readLegacyCamera(metadata, secrets, sourceKey)) ?? {};
          if (isSafeID(id) && isName(name) && validCameraURL(url, platform)) {
            candidates.push({ sourceKey, id, name: name.trim() });
          }
        }
        check();
        return candidates;
      }),

    /** One camera that cannot be imported does not stop the others. */
    migrate: (
      homeID: ResourceId,
      sourceKeys: readonly string[],
      owner: ConfirmedOwner,
    ): Promise<CameraMigrationResult> =>
      queue.run(async () => {
        const failed: string[] = [];
        for (const key of new Set(sourceKeys)) {
          await importLegacy(homeID, key, guard(homeID, owner, 'confirmed')).catch(() => {
            failed.push(key);
          });
        }
        return { ok: !failed.length, failed };
      }),
  };
}
