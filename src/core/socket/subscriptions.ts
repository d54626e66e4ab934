import { idText } from '../model/records';
import type { ResourceId } from '../model/types';
import type { Unsubscribe } from '../shapes/store';
import type { IncomingCommand, IncomingPayloads } from './protocol';

/** Declared as a method, which accepts the listeners of every command: the key keeps them apart. */
type Listener = { receive(payload: unknown): void }['receive'];

/** There is no wildcard: "*" is the entity of messages that concern no device or scene. */
export function websocketRouteKey(command: IncomingCommand, entityId: ResourceId = '*'): string {
  return `${command}:${entityId}`;
}

/** Who wants to hear about one device or one scene. */
export class UserWebSocketSubscriptions {
  private readonly routes = new Map<string, Set<Listener>>();
  private readonly onListenerError: (error: unknown) => void;

  constructor(onListenerError: (error: unknown) => void = () => undefined) {
    this.onListenerError = onListenerError;
  }

  /** Without an entity nothing is registered. */
  subscribe<Command extends IncomingCommand>(
    command: Command,
    entityId: ResourceId | null | undefined,
    listener: (payload: IncomingPayloads[Command]) => void,
  ): Unsubscribe {
    const entity = idText(entityId);
    if (entity === null) return () => undefined;
    const key = websocketRouteKey(command, entity);
    const listeners = this.routes.get(key) ?? new Set();
    this.routes.set(key, listeners.add(listener));
    return () => {
      listeners.delete(listener);
      if (listeners.size === 0 && this.routes.get(key) === listeners) this.routes.delete(key);
    };
  }

  /** Returns how many listeners the route has. */
  publish<Command extends IncomingCommand>(
    command: Command,
    entityId: ResourceId,
    payload: IncomingPayloads[Command],
  ): number {
    const listeners = this.routes.get(websocketRouteKey(command, entityId));
    // Over a copy: a listener added or removed meanwhile does not change this round.
    [...(listeners ?? [])].forEach((listener) => {
      try {
        listener(payload);
      } catch (error) {
        this.onListenerError(error);
      }
    });
    return listeners?.size ?? 0;
  }

  clear(): void {
    this.routes.clear();
  }
}
