import type { Cloud } from './cloud.ts';
import type { Language } from './language.ts';
import { liven } from './lively.ts';
import { startScenes } from './scenes.ts';
import { seedWorld } from './seed.ts';

/** Everything back to the seed, and its clocks running. */
export function beginAnew(
  cloud: Cloud,
  language: Language = cloud.settings.seedLanguage,
  extraSwitches = 0,
) {
  cloud.clock.reset();
  cloud.world = seedWorld(language, extraSwitches);
  startScenes(cloud);
  if (cloud.settings.lively) liven(cloud);
}
