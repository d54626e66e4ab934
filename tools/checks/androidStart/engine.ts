import { types } from 'node:util';
import vm from 'node:vm';

/**
 * What the JavaScript engine of Node has and Hermes, the one on phones, lacks. Lint knows some of it
 * for our own sources; here packages are held to it too.
 */
const MISSING = {
  globalThis: ['Atomics', 'SharedArrayBuffer', 'WebAssembly', 'console'],
  'Array.prototype': ['toSorted'],
  Intl: [
    'DisplayNames',
    'DurationFormat',
    'ListFormat',
    'Locale',
    'PluralRules',
    'RelativeTimeFormat',
    'Segmenter',
  ],
  Promise: ['try', 'withResolvers'],
};

/** An empty world for JavaScript: it sees nothing of Node, and no more than Hermes offers. */
export function createEngine() {
  const world = vm.createContext(vm.constants.DONT_CONTEXTIFY);
  for (const [owner, names] of Object.entries(MISSING)) {
    for (const name of names) vm.runInContext(`delete ${owner}.${name}`, world);
  }
  // An error from outside, thrown by a stand-in, would count as none and lose its message.
  Object.defineProperty(world.Error, Symbol.hasInstance, {
    value(this: unknown, thing: unknown) {
      return this === world.Error
        ? types.isNativeError(thing)
        : Function.prototype[Symbol.hasInstance].call(this, thing);
    },
  });
  return Object.assign(world, {
    HermesInternal: { hasPromise: () => true },
    TextDecoder,
    TextEncoder,
    atob,
    btoa,
  });
}
