import type { useWrite } from '../core/api/useWrite';
import type { ResourceId } from '../core/model/types';

/** Asked for in a screen's menu; the form below shows why it failed. */
export type Deletion = ReturnType<typeof useWrite<[pk: ResourceId]>>;
