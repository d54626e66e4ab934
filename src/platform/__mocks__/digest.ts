import { createHash, randomBytes } from 'node:crypto';
import type * as digest from '../digest';

export const sha256: typeof digest.sha256 = async (text) =>
  createHash('sha256').update(text).digest('hex');

export const randomHex: typeof digest.randomHex = async (bytes) =>
  randomBytes(bytes).toString('hex');
