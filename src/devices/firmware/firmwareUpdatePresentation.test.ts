import { expect, it } from 'vitest';
import { firmwareUpdatePresentation } from './firmwareUpdatePresentation';
import {
  type FirmwareSnapshot,
  type FirmwareUpdateState,
  INITIAL_FIRMWARE_SNAPSHOT,
} from './policy/firmwareSnapshots';

const newer = { current: { version: '1.4' }, latest: { version: '1.5' } };
const same = { current: { version: '1.5' }, latest: { version: '1.5' } };
const ready = { metadataStatus: 'ready' } as const;

it.each<[Partial<FirmwareSnapshot>, Partial<FirmwareUpdateState>, string, boolean]>([
  [{ required: true }, { status: 'waiting' }, 'waiting', false],
  [{ required: true }, { status: 'uncertain' }, 'uncertain', false],
  [{ required: true, checking: true }, {}, 'required', true],
  [{ required: true }, { ...ready, metadata: same }, 'required', true],
  [{ required: true }, { status: 'failed' }, 'required', true],
  [{ known: false, checking: true }, {}, 'checking', false],
  [{ known: false, error: 'unavailable' }, { ...ready, metadata: newer }, 'unknown', true],
  [{ known: false }, { ...ready, metadata: newer }, 'available', true],
  [{ known: false }, { ...ready, metadata: newer, status: 'cleared' }, 'available', false],
  [{ known: null }, { ...ready, metadata: same }, 'unknown', false],
  [{ known: false }, { ...ready, metadata: same }, 'current', false],
  [{ known: false }, { metadataStatus: 'error', metadata: newer }, 'notRequired', false],
])('%o with the update %o shows "%s"', (snapshot, update, status, canStart) => {
  const whole = { ...INITIAL_FIRMWARE_SNAPSHOT, ...snapshot };
  const shown = firmwareUpdatePresentation({ ...whole, update: { ...whole.update, ...update } });
  expect(shown).toMatchObject({ status, canStart });
});
