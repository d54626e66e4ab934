import type { Cloud } from './cloud.ts';
import type { Fields } from './fields.ts';
import type { Session, User } from './records.ts';

export interface OpenCall {
  cloud: Cloud;
  /** The service's own address, as this client names it. */
  origin: string;
  /** The number in the path, 0 without one. */
  pk: number;
  /** The free word in the path, such as a brand. */
  word: string;
  query: URLSearchParams;
  fields: Fields;
}

export interface Call extends OpenCall {
  user: User;
  session: Session;
}

interface Shape {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** `#` stands for an id, `$` for a word. */
  path: string;
  /** The body is a multipart form. */
  form?: true;
}

/** Returns the body of a 200 answer, or throws a Refusal. */
export type Route = Shape &
  (
    | { open: true; answer: (call: OpenCall) => unknown }
    | { open?: undefined; answer: (call: Call) => unknown }
  );

export interface RouteMatch {
  route: Route;
  pk: number;
  word: string;
}

const ID = /^[1-9]\d{0,14}$/;

export function findRoute(
  routes: readonly Route[],
  method: string,
  segments: readonly string[],
): RouteMatch | null {
  for (const route of routes) {
    if (route.method !== method) continue;
    const match = matchPath(route.path.split('/'), segments);
    if (match) return { route, ...match };
  }
  return null;
}

function matchPath(pattern: readonly string[], segments: readonly string[]) {
  if (pattern.length !== segments.length) return null;
  const match = { pk: 0, word: '' };
  for (const [at, part] of pattern.entries()) {
    const given = segments[at]!;
    if (part === '#' && ID.test(given)) match.pk = Number(given);
    else if (part === '$' && given !== '') match.word = given;
    else if (part !== given || part === '#' || part === '$') return null;
  }
  return match;
}
