import type { ApiFailure, ApiResponse } from '../../core/api/response';
import { isValidBackendVersion } from '../../core/config/appVersion';
import type { CompanyDetail } from '../../core/config/runtimeConfig';
import { isPlainRecord } from '../../core/model/records';
import { STARTUP_STATES, type StartupStatus } from './states';

const NETWORK_PROBLEMS = new Set<unknown>(['NETWORK_ERROR', 'CONNECTION_ERROR', 'TIMEOUT_ERROR']);
const BRAND_COLOR = /^#(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i;
const REQUIRED_TEXTS = ['brand_en', 'logo_square', 'logo_complete', 'welcome_poster'];

export function isNetworkFailure(response: ApiResponse): boolean {
  return !response.status || NETWORK_PROBLEMS.has(response.problem);
}

/** Whether the service answers, but is not able to do what it was asked for now. */
export const isOverloaded = ({ status }: ApiResponse): boolean =>
  status != null && (status >= 500 || status === 429);

/** A refused version request counts as a network error: only the brand's own record can be wrong. */
export function getStartupFailureState(
  stage: 'company' | 'version',
  response: ApiFailure,
): StartupStatus {
  return stage === 'company' && !isNetworkFailure(response)
    ? STARTUP_STATES.COMPANY_ERROR
    : STARTUP_STATES.NETWORK_ERROR;
}

export function isValidCompanyDetail(detail: unknown): detail is CompanyDetail {
  return (
    isPlainRecord(detail) &&
    REQUIRED_TEXTS.every((field) => isFilledText(detail[field])) &&
    isBrandColor(detail.primary_color) &&
    (!detail.secondary_color || isBrandColor(detail.secondary_color))
  );
}

export interface VersionReply {
  version: string | number;
  description?: string | null;
}

export function isValidVersionResponse(data: unknown): data is VersionReply {
  return (
    isPlainRecord(data) &&
    isValidBackendVersion(data.version) &&
    (data.description == null || typeof data.description === 'string')
  );
}

function isFilledText(value: unknown): boolean {
  return typeof value === 'string' && value.trim() !== '';
}

function isBrandColor(value: unknown): boolean {
  return typeof value === 'string' && BRAND_COLOR.test(value.trim());
}
