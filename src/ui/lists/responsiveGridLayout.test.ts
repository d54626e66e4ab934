import { expect, it } from 'vitest';
import {
  cappedContentWidth,
  homeDeviceGridLayout,
  productCategoryGridLayout,
  responsiveGridLayout,
  sceneGridLayout,
  type GridLayout,
} from './responsiveGridLayout';

const shape = ({ columns, itemWidth, outerInset }: GridLayout) => [
  columns,
  Math.round(itemWidth * 100) / 100,
  outerInset,
];

it.each([
  ['nothing known', responsiveGridLayout(), [1, 366, 12]],
  ['devices just below the breakpoint', homeDeviceGridLayout(699), [1, 675, 12]],
  ['devices where two do not fit yet', homeDeviceGridLayout(700), [1, 676, 12]],
  ['devices on a small tablet', homeDeviceGridLayout(800), [2, 382, 12]],
  ['devices on a tablet', homeDeviceGridLayout(1280), [3, 410.67, 12]],
  ['devices without a cap', homeDeviceGridLayout(1800), [4, 435, 12]],
  ['scenes on a phone', sceneGridLayout(390), [1, 358, 16]],
  ['scenes beyond the cap', sceneGridLayout(1800), [4, 383, 116]],
  ['categories on a phone', productCategoryGridLayout(390), [2, 173, 16]],
  ['categories that fit exactly', productCategoryGridLayout(1280), [5, 240, 16]],
  ['a window without a size', sceneGridLayout(-1), [1, 358, 16]],
  ['no cap', responsiveGridLayout({ viewportWidth: 1800, maxContentWidth: 0 }), [4, 435, 12]],
  ['no inset', responsiveGridLayout({ horizontalPadding: null }), [1, 390, 0]],
  [
    'phone columns beyond the most',
    responsiveGridLayout({ phoneColumns: 3, maxColumns: 2.7 }),
    [2, 177, 12],
  ],
])('lays out %s', (_, layout, expected) => {
  expect(shape(layout)).toEqual(expected);
});

it('caps the width of a page', () => {
  expect([cappedContentWidth(1200, 1000), cappedContentWidth(0, 0)]).toEqual([1000, 390]);
});
