import type { Overwrite } from '../../../core/api/lostReply';
import { isPlainRecord } from '../../../core/model/records';
import type { PlainRecord } from '../../../core/model/types';
import { appendFile, type PickedFile } from '../../../platform/filePart';

export interface Profile {
  first_name?: string;
  last_name?: string;
  city?: string | null;
  /** "YYYY-MM-DD" */
  birth_date?: string | null;
  profile_pic?: string | null;
}

export interface ProfileValues {
  firstName: string;
  lastName: string;
  birthDate?: string | null;
  city?: string | null;
  /** The address of the present picture, or a new one. */
  profilePic?: string | PickedFile | null;
}

export const valuesOf = (profile: Profile): ProfileValues => ({
  firstName: profile.first_name ?? '',
  lastName: profile.last_name ?? '',
  birthDate: profile.birth_date ?? '',
  city: profile.city ?? '',
  profilePic: profile.profile_pic,
});

/** What was touched in the form, over the profile as another phone may have changed it meanwhile. */
export function profileChange(
  initial: ProfileValues,
  values: ProfileValues,
): Overwrite<PlainRecord, FormData> {
  const names = ['firstName', 'lastName', 'birthDate', 'city'] as const;
  const touched = names.filter((name) => (values[name] ?? '') !== (initial[name] ?? ''));
  const isPicked = values.profilePic instanceof Object;
  return {
    over(now) {
      const latest = valuesOf(now);
      touched.forEach((name) => (latest[name] = values[name] ?? ''));
      return buildProfileUpdateFormData({ ...latest, profilePic: values.profilePic });
    },
    // No reading tells whether a picture is the new one.
    isIn: (now) =>
      !isPicked && touched.every((name) => valuesOf(now)[name] === (values[name] ?? '')),
  };
}

/** A field without a value is sent empty: left out, it would keep the old one. */
export async function buildProfileUpdateFormData(values: ProfileValues): Promise<FormData> {
  const { firstName, lastName, city, birthDate, profilePic } = values;
  const form = new FormData();
  form.append('first_name', firstName);
  form.append('last_name', lastName);
  form.append('city', city ?? '');
  form.append('birth_date', birthDate ?? '');
  if (profilePic && typeof profilePic !== 'string') {
    await appendFile(form, 'profile_pic', profilePic);
  }
  return form;
}

const isEmpty = (value: unknown) =>
  value === null || value === undefined || (typeof value === 'string' && !value.trim());

/** Whether the service really emptied what the user cleared: an older one ignores it. */
export function profileClearsConfirmed(
  values: ProfileValues,
  profile: Profile,
  reply: unknown,
): boolean {
  const pairs = [
    [values.city, 'city'],
    [values.birthDate, 'birth_date'],
  ] as const;
  return pairs.every(([value, field]) => {
    const isCleared = isEmpty(value) && !isEmpty(profile[field]);
    const isConfirmed =
      isPlainRecord(reply) && Object.hasOwn(reply, field) && isEmpty(reply[field]);
    return !isCleared || isConfirmed;
  });
}
