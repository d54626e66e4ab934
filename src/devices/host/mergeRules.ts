import { registerMergeRule } from '../../core/model/mergeRules';
import { mergeBridgeRegistration } from '../types/bridge/bridgeSummary';

registerMergeRule('bridge', mergeBridgeRegistration);
