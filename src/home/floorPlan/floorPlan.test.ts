import { expect, it } from 'vitest';
import { placeCamera, zoomCamera } from './camera';
import { floorPlanDevices, floorPlanDimensions, isFloorPlanActive } from './floorPlan';

it('reads flags, sizes and places as services write them', () => {
  expect([true, 1, '1', 'true'].every(isFloorPlanActive)).toBe(true);
  expect([false, 0, 2, 'True', 'yes', undefined].some(isFloorPlanActive)).toBe(false);
  const side = (scale: unknown) => floorPlanDimensions(scale).width;
  expect([2.5, '3', 0, -2, 'abc', undefined, null].map(side)).toEqual([
    250, 300, 100, 100, 100, 100, 100,
  ]);
  const device = { name: 'Lamp', device: { pk: 1, device_id: 'a', channels: [] } };
  const registrations = [
    { ...device, pk: 1, floor_plan_active: true, floor_plan_x: -15, floor_plan_y: 10_000 },
    { ...device, pk: 2, floor_plan_active: true },
    { ...device, pk: 3, floor_plan_x: 5, floor_plan_y: 5 },
  ];
  expect(floorPlanDevices([{ pk: 1, name: 'Hall', registrations }])).toEqual([
    { pk: 1, left: 0, top: 10_000 },
    { pk: 2, left: 0, top: 0 },
  ]);
});

const limits = {
  content: { width: 800, height: 800 },
  view: { width: 400, height: 600 },
  minZoom: 0.02,
  maxZoom: 100,
};

it('keeps a large plan over the view and a small one inside it', () => {
  expect(placeCamera({ zoom: 1, x: 900, y: -900 }, limits)).toEqual({ zoom: 1, x: 200, y: -100 });
  expect(placeCamera({ zoom: 0.25, x: 900, y: 0 }, limits)).toEqual({ zoom: 0.25, x: 100, y: 0 });
  expect(placeCamera({ zoom: 500, x: 0, y: 0 }, limits).zoom).toBe(100);
});

it('zooms about the point under the fingers', () => {
  const from = { zoom: 1, x: 0, y: 0 };
  const at = { x: 100, y: 50 };
  const { zoom, x, y } = zoomCamera(from, 2, at, limits);
  const under = (camera: typeof from) => [
    (at.x - camera.x) / camera.zoom,
    (at.y - camera.y) / camera.zoom,
  ];
  expect(under({ zoom, x, y })).toEqual(under(from));
});
