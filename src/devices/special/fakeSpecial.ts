import type { AccessLevel } from '../../core/model/access';
import type { Device, PlainRecord, Registration } from '../../core/model/types';
import { createFakeHome } from '../fakeHome';
import { createFakeLine } from '../fakeLine';
import '../host/mergeRules';

/** For tests: a special device in the live home, and the line to it. */
export function createFakeSpecial(
  uiType: number,
  state: PlainRecord,
  marks: Partial<Registration> = {},
) {
  const { live, listed, load, beginLoad } = createFakeHome({
    states: [state],
    version: 100,
    ui_type: uiType,
  });

  /** The home is read anew. */
  function list(device: Partial<Device> = {}, level: AccessLevel = 1): void {
    load(level, { ...listed, ...marks, device: { ...listed.device, ...device } });
  }
  list();

  return {
    ...createFakeLine(live, listed.pk),
    live,
    list,
    beginLoad,
    /** The device speaks. */
    report: (data: PlainRecord, version?: number, device: Partial<Device> = {}) =>
      live.takeReport({
        pk: listed.pk,
        device: { channels: [{ index: 0, data, version }], ...device },
      }),
  };
}
