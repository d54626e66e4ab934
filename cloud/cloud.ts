import type { Clock } from './clock.ts';
import type { Language } from './language.ts';
import type { Journal } from './journal.ts';
import type { Rules } from './rules.ts';
import type { Sockets } from './sockets.ts';
import type { Channel, ChannelData, Installed } from './records.ts';
import type { World } from './world.ts';

export interface CloudSettings {
  host: string;
  /** 0 takes a free one. */
  port: number;
  brand: string;
  /** Folder of the built app, or null. */
  app: string | null;
  /** Null: no test controls. */
  controlPort: number | null;
  /** What a reset returns to, unless it names another. */
  seedLanguage: Language;
  /** Readings drift now and then, as in a lived-in home. */
  lively: boolean;
}

/** What the parts of the service share. */
export interface Cloud {
  readonly settings: CloudSettings;
  readonly clock: Clock;
  readonly journal: Journal;
  readonly rules: Rules;
  readonly sockets: Sockets;
  /** Replaced by a reset: read it anew at every step. */
  world: World;
  /** Scenes whose effects are happening right now; they do not start again through them. */
  causes: ReadonlySet<number>;
  /** Told of every change of a device, so that scenes can start. */
  onChange(installed: Installed, channel: Channel, before: ChannelData): void;
}
