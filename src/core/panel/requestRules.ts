import { normalizePath } from '../model/normalizePath';
import { idText, isPlainRecord, registrations, sameID } from '../model/records';
import { featureAllowed, homeAccessible, homeAllowed, scopedFamily, validPolicy } from './policy';
import type { PanelState } from './types';

interface RequestRule {
  method: 'get' | 'post';
  path: RegExp;
  /** `target` is what the path's group matched. */
  allows: (state: PanelState, target: string, body: unknown) => boolean;
}

/** The first rule that matches decides. What matches none is refused. */
const REQUEST_RULES: readonly RequestRule[] = [
  { method: 'post', path: /^user\/(?:login|status)$/, allows: () => true },
  { method: 'post', path: /^user\/logout$/, allows: unlocked },
  { method: 'post', path: /^v1\/assistant\/command$/, allows: mayCommandByVoice },
  { method: 'get', path: /^(?:company\/detail|application\/latest)/, allows: () => true },
  { method: 'get', path: /^country\/list$/, allows: () => true },
  {
    method: 'get',
    path: /^family\/list$/,
    allows: (state) => validPolicy(state.config) || unlocked(state),
  },
  {
    method: 'get',
    path: /^(?:family\/deep|zone\/list)\/([^/]+)$/,
    allows: (state, home) => unlocked(state) || homeReachable(state, home),
  },
  {
    method: 'get',
    path: /^v1\/scene\/list\/([^/]+)$/,
    allows: (state, home) =>
      unlocked(state) ||
      (homeReachable(state, home) &&
        sameID(state.config?.homeID, home) &&
        featureAllowed(state.config, 'scenes')),
  },
  {
    method: 'get',
    path: /^registration\/([^/]+)$/,
    allows: (state, pk) =>
      state.status === 'ready' &&
      featureAllowed(state.config, 'devices') &&
      registrations(scopedFamily(state.family, state.config)).some((entry) => sameID(entry.pk, pk)),
  },
];

/** `body` holds the query parameters of a GET. */
export function mayRequest(
  state: PanelState,
  method: string,
  url: string,
  body?: unknown,
): boolean {
  if (!state.enabled) return true;
  const path = normalizePath(url);
  const rule = REQUEST_RULES.find((entry) => entry.method === method && entry.path.test(path));
  return !!rule?.allows(state, rule.path.exec(path)?.[1] ?? '', body);
}

function unlocked(state: PanelState): boolean {
  return !!state.adminUnlocked;
}

function homeReachable(state: PanelState, home: unknown): boolean {
  return homeAllowed(state.config, home) && homeAccessible(state, home);
}

function mayCommandByVoice(state: PanelState, _target: string, body: unknown): boolean {
  const home = state.config?.homeID;
  return (
    state.status === 'ready' &&
    !!state.foreground &&
    !state.sleeping &&
    !state.validating &&
    state.network !== false &&
    !!state.voiceEntitled &&
    featureAllowed(state.config, 'voice') &&
    homeReachable(state, home) &&
    sameID(familyOfBody(body), home)
  );
}

/** The home that a body names. On the phone a form has no `get`, only its list of parts. */
function familyOfBody(body: unknown): string | null {
  if (!isPlainRecord(body)) return null;
  if (typeof body['get'] === 'function') {
    const value: unknown = body['get']('family_id');
    return idText(value);
  }
  const parts: unknown[] = Array.isArray(body['_parts']) ? body['_parts'] : [];
  const part = parts.find((entry) => Array.isArray(entry) && entry[0] === 'family_id');
  return idText(Array.isArray(part) ? part[1] : body['family_id']);
}
