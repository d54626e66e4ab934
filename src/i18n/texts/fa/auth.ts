import type { en } from '../en';
import type { Translated } from '../keys';

export const auth: Translated<typeof en.auth> = {
  session: {
    expired: 'نشست شما به پایان رسیده است. دوباره وارد شوید.',
    storageFailed: 'ورود شما در این دستگاه ذخیره نشد. دوباره تلاش کنید.',
    invalidLogin: 'پاسخ ورود کامل نبود. دوباره تلاش کنید.',
    cleanupFailed:
      'از حساب خارج شدید، اما بخشی از اطلاعات ورود در این دستگاه باقی مانده است. پاک‌سازی را دوباره امتحان کنید.',
  },
  start: 'شروع',
  login: 'ورود',
  signup: 'ثبت‌نام',
  welcome: 'خوش آمدید',
  recoverPassword: 'بازیابی رمز عبور',
  selectLanguage: 'انتخاب زبان',
  rules: 'قوانین',
  privacy: 'حریم خصوصی',
  agreement: 'متن',
  agreementOf: 'را خوانده‌ام و می‌پذیرم',
  review: 'بازبینی',
  loginToAccount: 'ورود به حساب',
  passwordRecover: 'بازیابی رمز عبور',
  alreadyRegistered: 'قبلاً ثبت‌نام کرده‌اید؟',
  registrationCodeSentTo: 'کد ثبت‌نام به این شماره فرستاده شد:\n%{phoneNumber}',
  privacyDesc:
    'اطلاعات شخصی شما، مانند شمارهٔ موبایل، نام و تاریخ تولد، فقط برای تأیید حساب و ارائهٔ خدمات استفاده می‌شود.',
  createAccount: 'ساخت حساب',
  signIn: 'ورود',
  loginSubtitle: 'برای ادامه، با شمارهٔ موبایل خود وارد شوید.',
  signupTitle: 'ساخت حساب',
  signupSubtitle: 'شمارهٔ موبایل خود را وارد کنید تا کد تأیید را بفرستیم.',
  verifyTitle: 'کد تأیید را وارد کنید',
  verifySubtitle: 'کد ۶ رقمی را به این شماره فرستادیم:',
  verifyChangeNumber: 'شماره اشتباه است؟',
  verifyResend: 'کد را دریافت نکردید؟',
  verifyResendAction: 'ارسال دوباره',
  verifyResendIn: '%{time} تا ارسال دوباره',
  finalizeTitle: 'ساخت پروفایل',
  finalizeSubtitle: 'نام خود را بنویسید و یک رمز عبور امن بسازید.',
  recoverPhoneTitle: 'بازیابی رمز عبور',
  recoverPhoneSubtitle: 'کد تأیید را به شمارهٔ شما می‌فرستیم.',
  recoverPasswordTitle: 'رمز عبور جدید',
  recoverPasswordSubtitle: 'رمزی قوی انتخاب کنید که به یادتان بماند.',
  forgotPassword: 'رمز عبور را فراموش کرده‌اید؟',
  haveAccount: 'حساب دارید؟',
  noAccount: 'حساب ندارید؟',
  continueAction: 'ادامه',
  verifyAction: 'تأیید',
  createAccountAction: 'ساخت حساب',
  accountCreated: 'حساب شما ساخته شد. اکنون می‌توانید با آن وارد شوید.',
  selectCountry: 'انتخاب کشور',
};

export const startup: Translated<typeof en.startup> = {
  networkErrorTitle: 'اتصال برقرار نیست',
  networkErrorMessage:
    'برنامه نتوانست به سرویس وصل شود. اتصال اینترنت را بررسی کنید و دوباره تلاش کنید.',
  companyErrorTitle: 'تنظیمات سرویس در دسترس نیست',
  companyErrorMessage: 'تنظیمات شرکت ارائه‌دهنده بارگذاری نشد. دوباره تلاش کنید.',
  identityErrorTitle: 'این دستگاه آماده نشد',
  identityErrorMessage: 'برنامه نتوانست شناسهٔ امن این دستگاه را آماده کند. دوباره تلاش کنید.',
  fontErrorTitle: 'نمایش برنامه آماده نشد',
  fontErrorMessage: 'فونت برنامه بارگذاری نشد. برای ادامه، دوباره تلاش کنید.',
  screenErrorTitle: 'این صفحه نمایش داده نشد',
  screenErrorMessage:
    'خانه و دستگاه‌های آن مثل همیشه کار می‌کنند. برای ادامه، برنامه را دوباره اجرا کنید.',
  updateTitle: 'نسخهٔ جدید آماده است',
  updateMessage:
    'نسخهٔ %{latest} در دسترس است و نسخهٔ شما %{current} است. در اولین فرصت برنامه را به‌روزرسانی کنید.',
};
