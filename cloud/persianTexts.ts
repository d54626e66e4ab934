import type { Answer } from './replies.ts';

/** What people meet while they sign in, sign up or mend their account. All else stays English. */
const PERSIAN: Readonly<Record<string, string>> = {
  'The phone number or password is incorrect.': 'شمارهٔ موبایل یا رمز عبور درست نیست.',
  'The validation code is incorrect.': 'کد تأیید درست نیست.',
  'This is not a mobile number.': 'این شماره، شمارهٔ موبایل نیست.',
  'This number already has an account.': 'با این شماره قبلاً حساب ساخته شده است.',
  'This number has no account.': 'با این شماره حسابی ساخته نشده است.',
  'The service does not know this country.': 'این کشور پشتیبانی نمی‌شود.',
  'The password needs at least five characters.': 'رمز عبور باید دست‌کم ۵ کاراکتر باشد.',
  'The old password is not correct.': 'رمز عبور فعلی درست نیست.',
  'Please sign in again.': 'دوباره وارد شوید.',
  'Your password has been changed.': 'رمز عبور شما تغییر کرد.',
  'Your number has been changed.': 'شمارهٔ شما تغییر کرد.',
};

/** The answer in the language that the caller prefers, as `Accept-Language` names it. */
export function inPreferredLanguage(preferred: string | undefined, answer: Answer): Answer {
  const { body } = answer;
  if (!/^\s*fa\b/i.test(preferred ?? '') || typeof body !== 'object' || !body) return answer;
  const told = 'error' in body ? 'error' : 'message' in body ? 'message' : null;
  const persian = told && PERSIAN[String(Reflect.get(body, told))];
  return persian ? { ...answer, body: { ...body, [told]: persian } } : answer;
}
