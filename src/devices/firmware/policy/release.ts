import { isPlainRecord, sameID } from '../../../core/model/records';
import type { PlainRecord, ResourceId } from '../../../core/model/types';

/** A firmware version of a device type, with what the maker says about it. */
export interface FirmwareRelease {
  readonly pk?: ResourceId;
  readonly version: number | string;
  readonly necessary?: boolean;
  readonly notes?: string;
  readonly warnings?: string;
  readonly changes?: string;
}

export interface FirmwareMetadata {
  /** The installed release. */
  readonly current: FirmwareRelease;
  readonly latest: FirmwareRelease;
}

const DECIMAL = /^\d+(?:\.\d+)?$/;

/** Versions compare as decimal numbers: 1.10 is older than 1.9. */
function releaseVersion(release: unknown): number | null {
  const version = isPlainRecord(release) ? release['version'] : null;
  if (typeof version !== 'number' && typeof version !== 'string') return null;
  const number = Number(version);
  return DECIMAL.test(String(version)) && Number.isFinite(number) ? number : null;
}

/** It can be compared with others. */
export const isRelease = (value: unknown): value is FirmwareRelease =>
  releaseVersion(value) !== null;

export function validFirmwareResponse(data: unknown): data is PlainRecord & FirmwareMetadata {
  return isPlainRecord(data) && isRelease(data['current']) && isRelease(data['latest']);
}

/** Whether the installed release satisfies the target. Another release must be a newer one. */
export function firmwareInstallConfirmed(
  installed: FirmwareRelease | null | undefined,
  target: FirmwareRelease | null | undefined,
): boolean {
  const [now, wanted] = [releaseVersion(installed), releaseVersion(target)];
  if (now === null || wanted === null) return false;
  const isOther = installed?.pk != null && target?.pk != null && !sameID(installed.pk, target.pk);
  return isOther ? now > wanted : now >= wanted;
}

/** Keeps what the app shows or compares, in the form that it expects. */
export function readFirmwareMetadata({ current, latest }: FirmwareMetadata): FirmwareMetadata {
  return { current: readRelease(current), latest: readRelease(latest) };
}

function readRelease(release: FirmwareRelease): FirmwareRelease {
  const { pk, version, necessary } = release;
  const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
  return {
    pk,
    version,
    necessary: necessary === true,
    notes: text(release.notes),
    warnings: text(release.warnings),
    changes: text(release.changes),
  };
}
