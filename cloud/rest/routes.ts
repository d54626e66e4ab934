import type { Route } from '../api.ts';
import { ACCOUNT_ROUTES } from './account.ts';
import { CATALOGUE_ROUTES } from './catalogue.ts';
import { DEVICE_ROUTES } from './devices.ts';
import { HOME_ROUTES } from './homes.ts';
import { MEMBER_ROUTES } from './members.ts';
import { PROFILE_ROUTES } from './profile.ts';
import { REGISTRATION_ROUTES } from './registration.ts';
import { SCENE_ROUTES } from './scenes.ts';
import { START_ROUTES } from './start.ts';
import { VOICE_ROUTES } from './voice.ts';

/** The first that fits answers. */
export const ROUTES: readonly Route[] = [
  ...START_ROUTES,
  ...ACCOUNT_ROUTES,
  ...PROFILE_ROUTES,
  ...HOME_ROUTES,
  ...MEMBER_ROUTES,
  ...REGISTRATION_ROUTES,
  ...DEVICE_ROUTES,
  ...SCENE_ROUTES,
  ...CATALOGUE_ROUTES,
  ...VOICE_ROUTES,
];
