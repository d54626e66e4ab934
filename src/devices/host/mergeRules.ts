import { registerMergeRule } from '../../core/model/mergeRules';
import { mergeSoravelRegistration } from '../special/soravel/soravelModel';
import { mergeDoorbellRegistration } from '../special/doorbell/doorbellModel';
import { mergeGatewayInventoryRegistration } from '../special/gateway/model/inventory';
import { mergeBridgeRegistration } from '../types/bridge/bridgeSummary';

registerMergeRule('bridge', mergeBridgeRegistration);
registerMergeRule('soravel', mergeSoravelRegistration);
registerMergeRule('doorbell', mergeDoorbellRegistration);
registerMergeRule('modbus', mergeGatewayInventoryRegistration);
