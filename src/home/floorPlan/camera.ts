/** How the plan is looked at. `x` and `y` lead from the middle of the view to the middle of the plan. */
export type Camera = { zoom: number; x: number; y: number };

export interface Size {
  width: number;
  height: number;
}

export interface CameraLimits {
  content: Size;
  view: Size;
  minZoom: number;
  maxZoom: number;
}

// These run on the thread that draws, where only marked functions exist.

function between(low: number, value: number, high: number): number {
  'worklet';
  return Math.min(high, Math.max(low, value));
}

/** A plan larger than the view covers it; a smaller one stays inside it. */
export function placeCamera({ zoom, x, y }: Camera, limits: CameraLimits): Camera {
  'worklet';
  const { content, view, minZoom, maxZoom } = limits;
  const next = between(minZoom, zoom, maxZoom);
  const roomX = Math.abs(content.width * next - view.width) / 2;
  const roomY = Math.abs(content.height * next - view.height) / 2;
  return { zoom: next, x: between(-roomX, x, roomX), y: between(-roomY, y, roomY) };
}

/** What lies under the point stays under it. The point counts from the middle of the view. */
export function zoomCamera(
  from: Camera,
  factor: number,
  at: { x: number; y: number },
  limits: CameraLimits,
): Camera {
  'worklet';
  const zoom = between(limits.minZoom, from.zoom * factor, limits.maxZoom);
  const grown = zoom / from.zoom;
  const x = at.x - (at.x - from.x) * grown;
  const y = at.y - (at.y - from.y) * grown;
  return placeCamera({ zoom, x, y }, limits);
}
