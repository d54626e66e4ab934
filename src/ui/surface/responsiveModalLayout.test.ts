import { expect, it } from 'vitest';
import { responsiveModalLayout } from './responsiveModalLayout';

it.each([
  ['a phone', { width: 390, height: 844, insets: { top: 24, bottom: 0 } }, false, 390, 776],
  ['a tablet', { width: 1280, height: 800 }, true, 760, 736],
  ['a wide dialog', { width: 1280, height: 800, wide: true }, true, 1120, 736],
  ['insets', { width: 1280, height: 800, insets: { top: 24, bottom: 24 } }, true, 760, 720],
  ['just below the breakpoint', { width: 699, height: 844 }, false, 699, 776],
  ['the breakpoint', { width: 700, height: 844 }, true, 668, 776],
  ['a window that has no size yet', { width: 0, height: NaN }, false, 390, 776],
  ['negative insets', { width: 390, height: 100, insets: { top: -9, bottom: -9 } }, false, 390, 92],
])('sizes the dialog of %s', (_, window, centered, maxWidth, maxHeight) => {
  const gutter = centered ? 16 : 0;
  expect(responsiveModalLayout({ platform: 'android', ...window })).toEqual({
    centered,
    horizontalGutter: gutter,
    verticalGutter: gutter,
    maxWidth,
    maxHeight,
  });
});
