import { expect, it } from 'vitest';
import { miniPlayerClearance, tabBarBottomInset, tabBarClearance } from './tabBarLayout';

it('keeps room below the bar, also where the system reports none', () => {
  expect([0, 34, Number.NaN].map(tabBarBottomInset)).toEqual([8, 34, 8]);
  expect([0, 34].map(tabBarClearance)).toEqual([92, 118]);
});

it('keeps room for the mini player only while it shows', () => {
  expect([0, -1, Number.NaN, 50, 100].map(miniPlayerClearance)).toEqual([0, 0, 0, 72, 108]);
});
