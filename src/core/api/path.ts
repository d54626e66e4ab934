import { normalizePath } from '../model/normalizePath';
import type { ResourceId } from '../model/types';

/** A path with ids in it: path`family/${pk}`. No id can leave its place between the slashes. */
export function path(texts: TemplateStringsArray, ...ids: readonly ResourceId[]): string {
  return texts.reduce((start, text, index) => start + escapeId(ids[index - 1]) + text);
}

function escapeId(id: ResourceId | undefined): string {
  const text = String(id);
  // Addresses resolve these two even when they are escaped.
  if (text === '.' || text === '..') throw new Error('INVALID_ID');
  return encodeURIComponent(text);
}

/** What a change is about: `v1/scene/3/update` and `scene/3` are the same scene. */
export function thingOf(path: string): string {
  return normalizePath(path).replace(/^v\d+\/|\/(?:update|toggle)$/g, '');
}

/** `registration/0` is not in it yet. */
const IN_HOME = /^(access|assistant|firmware|member|registration|scene|zone)\/(?!0$)/;

/** Whether a request is about something in a home, which others can delete or take away. */
export const isInHome = (path: string): boolean => IN_HOME.test(thingOf(path));
