import { isPlainRecord } from '../../core/model/records';
import { readScene, type Scene } from '../model/scene';

export interface ScenePage {
  readonly items: readonly Scene[];
  /** Null on the last page. */
  readonly nextPage: number | null;
}

/**
 * Null for a reply that is no such page. The link to the following page is read for its number alone;
 * one that repeats or skips a page would lose scenes.
 */
export function parseScenePage(body: unknown, page: number): ScenePage | null {
  const { results, next = null } = isPlainRecord(body) ? body : { results: body };
  if (!Array.isArray(results)) return null;
  const items = results.map((item: unknown) => readScene(item));
  if (!items.every((item) => item !== null)) return null;
  if (next === null) return { items, nextPage: null };
  const number = typeof next === 'string' && /[?&]page=(\d+)(?=[&#]|$)/.exec(next)?.[1];
  return Number(number) === page + 1 ? { items, nextPage: page + 1 } : null;
}
