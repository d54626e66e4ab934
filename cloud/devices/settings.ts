import type { Cloud } from '../cloud.ts';
import type { Fields } from '../fields.ts';
import type { Installed } from '../records.ts';
import { kindOf } from './kinds.ts';
import type { SettingName } from './kinds.ts';
import { viewersOf } from './reports.ts';

const HIGHEST: Partial<Record<SettingName, number>> = { backlight: 100, theme: 2, autoon: 7 };

/** Stores the known settings, all of them or, with one wrong, none; answers why nothing happened. */
export function takeSettings(cloud: Cloud, installed: Installed, sent: Fields): string | void {
  if (!installed.online) return 'offline';
  const { settings: known, dimmest = 0 } = kindOf(installed.product.uiType);
  const next = { ...installed.settings };
  let found = false;
  for (const key of known) {
    if (!Object.hasOwn(sent, key)) continue;
    const value = sent[key];
    const lowest = key === 'backlight' ? dimmest : 0;
    const highest = HIGHEST[key] ?? 1;
    if (
      typeof value !== 'number' ||
      !Number.isInteger(value) ||
      value < lowest ||
      value > highest
    ) {
      return `${key} out of range`;
    }
    next[key] = value;
    found = true;
  }
  if (!found) return 'no known setting';
  installed.settings = next;
  const frame = { command: 'settings_update', pk: installed.pk, settings: next };
  cloud.sockets.send(viewersOf(installed.zone), frame);
}
