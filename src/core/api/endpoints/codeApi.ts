import { brandKey } from '../../config/runtimeConfig';
import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions } from '../response';

/** What a code by SMS is for. */
export const CODE_REASON = Object.freeze({
  SIGN_UP: 1,
  PHONE_NUMBER_CHANGE: 2,
  PASSWORD_RECOVERY: 3,
} as const);
export type CodeReason = (typeof CODE_REASON)[keyof typeof CODE_REASON];

export interface CodeRequestBody {
  phone_number: string;
  country: ResourceId;
  reason: CodeReason;
}

export const codeApi = {
  sendCode: (body: CodeRequestBody, options?: ApiRequestOptions) =>
    api.post(path`v1/code/send/${brandKey()}`, body, options),

  verifyCode: (body: CodeRequestBody & { code: string }, options?: ApiRequestOptions) =>
    api.post('code/verify', body, options),
};
