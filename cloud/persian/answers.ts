import type { Answer } from '../replies.ts';

/** What people may meet. What only a broken client provokes stays English. */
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
  'This date does not exist.': 'این تاریخ وجود ندارد.',
  'This is not a picture.': 'این فایل تصویر نیست.',
  'This is too large to send.': 'حجم فایل برای فرستادن زیاد است.',

  'You may not do this in this home.': 'در این خانه اجازهٔ این کار را ندارید.',
  'This home no longer exists.': 'این خانه دیگر وجود ندارد.',
  'This room no longer exists.': 'این اتاق دیگر وجود ندارد.',
  'This room is not in the home.': 'این اتاق در این خانه نیست.',
  'This device no longer exists.': 'این دستگاه دیگر وجود ندارد.',
  'This no longer exists.': 'این مورد دیگر وجود ندارد.',
  'This member is no longer here.': 'این عضو دیگر در خانه نیست.',
  'This code belongs to no one.': 'این کد متعلق به کسی نیست.',
  'This person is already in the home.': 'این شخص از پیش عضو خانه است.',

  'This scene no longer exists.': 'این سناریو دیگر وجود ندارد.',
  'The scene has changed in the meantime.': 'سناریو در این فاصله تغییر کرده است.',
  'The scene uses a device that is not in this home.': 'یکی از دستگاه‌های سناریو در این خانه نیست.',
  'This device cannot start a scene.': 'این دستگاه نمی‌تواند سناریو را اجرا کند.',
  'A scene has at most 3 triggers.': 'هر سناریو حداکثر ۳ شرط دارد.',
  'A scene has at most 100 actions.': 'هر سناریو حداکثر ۱۰۰ اقدام دارد.',

  'This product is no longer sold.': 'این محصول دیگر فروخته نمی‌شود.',
  'This device already belongs to a home.': 'این دستگاه از پیش در خانه‌ای ثبت شده است.',
  'The device is not online yet.': 'دستگاه هنوز آنلاین نیست.',
  'The recording is empty.': 'صدایی ضبط نشده است.',
};

/** The answer in the language that the caller prefers, as `Accept-Language` names it. */
export function inPreferredLanguage(preferred: string | undefined, answer: Answer): Answer {
  const { body } = answer;
  if (!/^\s*fa\b/i.test(preferred ?? '') || typeof body !== 'object' || !body) return answer;
  const told = 'error' in body ? 'error' : 'message' in body ? 'message' : null;
  const persian = told && PERSIAN[String(Reflect.get(body, told))];
  return persian ? { ...answer, body: { ...body, [told]: persian } } : answer;
}
