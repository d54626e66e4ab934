import { expect, it } from 'vitest';
import { cameraListLayout, cameraPlayerLayout } from './cameraLayout';

it.each([
  [0, 1, 296],
  [Number.NaN, 1, 296],
  [595, 1, 571],
  [596, 2, 280],
  [888, 3, 280],
  [2000, 3, 650.67],
])('a list %s wide has %s columns', (width, columns, itemWidth) => {
  const layout = cameraListLayout(width);
  expect(layout.columns).toBe(columns);
  expect(layout.itemWidth).toBeCloseTo(itemWidth, 1);
});

it.each([
  [{ width: 320, windowHeight: 640 }, 180],
  [{ width: 320, windowHeight: 640, maxHeight: 120 }, 68],
  [{ width: 320, windowHeight: 640, maxHeight: 0 }, 180],
  [{ width: 1000, windowHeight: 700 }, 322],
  [{ width: 1000, windowHeight: 5000 }, 480],
])('a player in %j has a picture %s high', (room, height) => {
  expect(cameraPlayerLayout(room).videoHeight).toBeCloseTo(height);
});
