import { expect, it } from 'vitest';
import { createFakeHome } from '../fakeHome';
import { overlayOf, takeOverlayReport, withOverlay } from './deviceOverlay';

const listed = () => ({
  ...createFakeHome({ states: [{ value: 0 }] }).listed,
  permission: { edit: true, update: true },
});

it('lays what was reported over the listed device, and stays the same when nothing is new', () => {
  const base = listed();
  const untouched = takeOverlayReport(base, { device: { is_online: true } });
  expect(takeOverlayReport(base, {})).toBe(untouched);

  const overlay = takeOverlayReport(base, {
    permission: { edit: false },
    device: { is_online: false },
  });
  expect(withOverlay(base, overlay)).toMatchObject({
    permission: { edit: false, update: true },
    device: { is_online: false },
  });
  expect(takeOverlayReport(base, { device: { is_online: false } })).toBe(overlay);
  expect(overlayOf(base)).toBe(overlay);
  const later = takeOverlayReport(base, { permission: { update: false } });
  expect(withOverlay(base, later).permission).toEqual({ edit: false, update: false });
  // Listed anew, the device counts as the list says.
  expect(withOverlay(base, overlayOf({ ...base }))).toEqual(base);
});
