import * as v from 'valibot';
import { isResourceID } from './records';
import type { ResourceId } from './types';

export const resourceID = v.custom<ResourceId>(isResourceID);

/** Leaves out what does not fit the schema, such as what has no id: the others are still shown. */
export const fittingEntries = <Entry>(
  list: readonly unknown[],
  schema: v.GenericSchema<unknown, Entry>,
): Entry[] =>
  list.flatMap((item) => {
    const { success, output } = v.safeParse(schema, item);
    return success ? [output] : [];
  });
