import { useState } from 'react';
import type { Registration, ResourceId } from '../../../core/model/types';
import type {
  DatapointValue,
  ModbusDatapoint,
} from '../../../devices/special/gateway/model/datapoint';
import { valueToEdit } from '../../../devices/special/gateway/model/draft';
import { latestGatewayModelOf } from '../../../devices/special/gateway/model/inventory';
import { modbusGatewayIdentityKey } from '../../../devices/special/gateway/model/points';
import { type SceneChannel, sceneChannelFor } from '../../model/sceneTargets';
import { type Draft, startPoint } from './datapointChoice';

interface Stored {
  /** Null for something new. */
  element: { channelPk: ResourceId } | null;
  datapointId: unknown;
  value: unknown;
  /** Something new begins with the value of the moment, not with an empty field. */
  beginsWithCurrent?: true;
}

const isValue = (value: unknown): value is DatapointValue =>
  ['string', 'number', 'boolean'].includes(typeof value);

/** Which datapoint of a gateway is meant, and what stands in the field for its value. */
export function useDatapoints(
  reg: Registration,
  isCandidate: (point: ModbusDatapoint) => boolean,
  { element, datapointId, value, beginsWithCurrent }: Stored,
) {
  const { points: all, synchronized, valid } = latestGatewayModelOf(reg);
  const points = all.filter(isCandidate);
  const [key, setKey] = useState(() => startPoint(points, element, datapointId));
  const point = points.find((candidate) => modbusGatewayIdentityKey(candidate) === key) ?? null;
  const [draft, setDraft] = useState<Draft>(() => {
    if (isValue(value)) return value;
    return beginsWithCurrent && point ? valueToEdit(point) : null;
  });
  const channel: SceneChannel | null = point && sceneChannelFor(reg, point.channelPk);
  return {
    points,
    /** False when the gateway has not told of its datapoints, or not in a form that can be read. */
    isReadable: all.length > 0 || (synchronized && valid),
    key,
    point,
    channel,
    draft,
    setDraft,
    choose: (next: ModbusDatapoint) => {
      setKey(modbusGatewayIdentityKey(next));
      setDraft(valueToEdit(next));
    },
  };
}
