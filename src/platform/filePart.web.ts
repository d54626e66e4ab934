import type * as native from './filePart';

export type { PickedFile } from './filePart';

export const appendFile: typeof native.appendFile = async (form, field, picked) => {
  const content = picked.file ?? (await (await fetch(picked.uri)).blob());
  form.append(field, new Blob([content], { type: picked.type }), picked.name);
};
