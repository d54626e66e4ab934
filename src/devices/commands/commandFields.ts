import type { CommandField } from '../../core/model/deviceKinds';

export function isInRange(field: CommandField, value: unknown, min = field.min): boolean {
  if (typeof value === 'boolean') return field.boolean === true;
  return typeof value === 'number' && Number.isInteger(value) && value >= min && value <= field.max;
}
