import type { Form, Members } from './nativeForms.ts';

type Listener = (news: unknown) => void;

/** The base of all that Expo makes natively. */
export class ExpoObject {
  // A private field could not be read through the proxy of a module.
  listeners = new Map<string, Set<Listener>>();
  addListener(event: string, listener: Listener) {
    const listeners = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, listeners.add(listener));
    return { remove: () => void listeners.delete(listener) };
  }
  removeListener(event: string, listener: Listener) {
    this.listeners.get(event)?.delete(listener);
  }
  removeAllListeners(event: string) {
    this.listeners.delete(event);
  }
  emit(event: string, news: unknown) {
    [...(this.listeners.get(event) ?? [])].forEach((listener) => listener(news));
  }
  release() {}
}

/** Takes every call and gives the same answer to all, except for what is known better. */
export const answering = (known: object, answer: () => unknown): object =>
  new Proxy(known, {
    get: (_, name) =>
      name in known || typeof name === 'symbol' ? Reflect.get(known, name) : () => answer(),
  });

/** What packages look for everywhere before they use it, and find on iPhones or in browsers only. */
const OF_OTHER_PLATFORMS =
  /^([A-Z].*|addListenerForTag|forceTouchAvailable|maybeCompleteAuthSession)$/;

type Fail = (fault: Error) => void;

/**
 * A native module with what its package declares, and nothing else. Where no answer is given it takes
 * the call and says nothing.
 */
export function standInFor(name: string, form: Form, answers: object, fail: Fail): object {
  const complain = (member: PropertyKey) =>
    fail(new Error(`The native module ${name} has no "${String(member)}"`));
  const classes = [...form.classes].map(([part, members]) => {
    const given: unknown = Reflect.get(answers, part);
    const Part = typeof given === 'function' ? given : class extends ExpoObject {};
    return [part, withMembers(Part, members, complain)];
  });
  Object.keys(answers)
    .filter((member) => !form.members.has(member) && !form.classes.has(member))
    .forEach(complain);
  const made = { ...silent(form.members), ...answers, ...Object.fromEntries(classes) };
  return new Proxy(Object.setPrototypeOf(made, new ExpoObject()), {
    get(target, member) {
      const isKnown = typeof member === 'symbol' || member in target;
      if (!isKnown && !OF_OTHER_PLATFORMS.test(member)) complain(member);
      return Reflect.get(target, member);
    },
  });
}

function withMembers(Part: Function, members: Members, complain: (member: string) => void) {
  const known = (member: string) => members.has(member) || member in ExpoObject.prototype;
  const check = (made: object) =>
    Object.getOwnPropertyNames(made)
      .filter((member) => !known(member) && member !== 'listeners')
      .forEach(complain);
  check(Part.prototype);
  const missing = Object.entries(silent(members)).filter(([member]) => !(member in Part.prototype));
  Object.assign(Part.prototype, Object.fromEntries(missing));
  return new Proxy(Part, {
    construct(target, options, New) {
      const made = Reflect.construct(target, options, New);
      check(made);
      return made;
    },
  });
}

/** Its values are there, and undefined. */
function silent(members: Members): Record<string, unknown> {
  const answers = { call: () => {}, promise: async () => {}, value: undefined };
  return Object.fromEntries([...members].map(([name, kind]) => [name, answers[kind]]));
}
