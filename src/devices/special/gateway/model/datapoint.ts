import type { Channel, ResourceId } from '../../../../core/model/types';
import type { GatewaySemantic } from './appearance';
import type {
  GatewayQuality,
  GatewayWidget,
  GatewayWriteStatus,
  MODBUS_GATEWAY_DISPLAY_CONTROLS,
  MODBUS_GATEWAY_HISTORY_CHARTS,
  MODBUS_GATEWAY_HISTORY_RANGES,
} from './format';

export const DATAPOINT_SIZES = Object.freeze(['small', 'medium', 'large'] as const);

/** A whole number beyond 2^53 stays the text of its digits. */
export type DatapointValue = boolean | string | number;

export interface DatapointOption {
  readonly value: DatapointValue;
  readonly label: string;
  readonly icon: string;
  readonly color: string;
}

/** What the gateway says of the last write. It echoes the id that the command carried. */
export interface WriteFeedback {
  readonly request_id: string;
  readonly status: GatewayWriteStatus;
  readonly error?: string;
}

export interface DatapointIdentity {
  readonly index: number;
  readonly channelPk: ResourceId | null;
  readonly version: number | null;
  readonly datapointId: string;
  readonly revision: number | null;
  readonly configured: boolean;
  readonly enabled: boolean;
  /** The channel as the gateway sent it. */
  readonly channel: Channel;
}

/** A removed datapoint: its name is kept, so that nothing old can come back under it. */
export interface DatapointTombstone extends DatapointIdentity {
  readonly tombstone: true;
}

/** One value of the plant, with everything that the gateway says about how to show and write it. */
export interface ModbusDatapoint extends DatapointIdentity {
  readonly tombstone: false;
  /** False when the description has a fault: the value is shown, and nothing can be commanded. */
  readonly presentationValid: boolean;
  readonly key: string;
  readonly title: string;
  readonly description: string;
  readonly group: string;
  readonly sortIndex: number;
  readonly semantic: GatewaySemantic;
  readonly widget: GatewayWidget;
  readonly size: (typeof DATAPOINT_SIZES)[number];
  /** Empty when the gateway names none that can be drawn. */
  readonly color: string;
  readonly icon: string;
  readonly unit: string;
  readonly decimals: number;
  readonly writable: boolean;
  /** Writable, and shown with a control. */
  readonly commandable: boolean;
  /** Ask the person before it is written. */
  readonly confirm: boolean;
  readonly options: readonly DatapointOption[];
  readonly thresholds: readonly unknown[];
  readonly display: {
    readonly control: (typeof MODBUS_GATEWAY_DISPLAY_CONTROLS)[number];
    readonly showHistory: boolean;
    readonly showDescription: boolean;
  };
  readonly history: {
    readonly enabled: boolean;
    readonly defaultRange: (typeof MODBUS_GATEWAY_HISTORY_RANGES)[number];
    readonly chart: (typeof MODBUS_GATEWAY_HISTORY_CHARTS)[number];
  };
  /** Bounds beyond 2^53 are exact as well. */
  readonly minimum?: number | bigint;
  readonly maximum?: number | bigint;
  readonly step?: number;
  readonly value: DatapointValue | null;
  readonly quality: GatewayQuality;
  readonly online: boolean;
  /** Seconds since 1970. */
  readonly sampledAt: number | null;
  readonly error: string;
  readonly write: WriteFeedback | null;
}

export type DatapointRecord = ModbusDatapoint | DatapointTombstone;

export const isPoint = (record: DatapointRecord): record is ModbusDatapoint => !record.tombstone;
