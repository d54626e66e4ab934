import { expect, it } from 'vitest';
import { type SettingsView, shownPlace } from './settingsPlace';

const locked = { adminUnlocked: false, adminGeneration: 4 };
const unlocked = { adminUnlocked: true, adminGeneration: 4 };
const unlockedAgain = { adminUnlocked: true, adminGeneration: 5 };

it.each<[SettingsView, typeof locked, SettingsView, 'accessSaved' | null]>([
  ['admin', unlocked, 'admin', 'accessSaved'],
  ['access', unlocked, 'access', 'accessSaved'],
  // Whoever unlocks next begins at the top, and hears nothing of what another one saved.
  ['access', locked, 'overview', null],
  ['access', unlockedAgain, 'overview', null],
  ['unlock', locked, 'unlock', 'accessSaved'],
  ['unlock', unlocked, 'admin', 'accessSaved'],
  ['overview', locked, 'overview', 'accessSaved'],
])('%s under %o is %s', (view, panel, shown, notice) => {
  const place = { view, adminGeneration: 4, notice: 'accessSaved' } as const;
  expect(shownPlace(place, panel)).toEqual({ view: shown, notice });
});
