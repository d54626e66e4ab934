import type { FamilySummary } from '../../core/model/types';
import { appendFile, type PickedFile } from '../../platform/filePart';

export interface HomeValues {
  name: string;
  /** The address of the picture that the home has, or another one. */
  familyPic: string | PickedFile;
}

/** What stands in the form of a home, as the service takes it. */
export function enteredHome({ name, familyPic }: HomeValues, initialName: string) {
  const typed = name.trim();
  const isPicked = typeof familyPic !== 'string';
  async function bodyWith(homeName: string): Promise<FormData> {
    const body = new FormData();
    body.append('name', homeName);
    if (isPicked) await appendFile(body, 'family_pic', familyPic);
    return body;
  }
  return {
    name: typed,

    async newHome(): Promise<FormData> {
      const body = await bodyWith(typed);
      if (!isPicked) body.append('family_pic', '');
      return body;
    },

    change: {
      /** Somebody else may have given the home another name. */
      over: (now: FamilySummary) => bodyWith(typed === initialName ? now.name : typed),
      // No reading tells whether a picture is the new one.
      isIn: (now: FamilySummary) => !isPicked && now.name === typed,
    },
  };
}
