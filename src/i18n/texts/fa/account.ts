import type { en } from '../en';
import type { Translated } from '../keys';

export const account: Translated<typeof en.account> = {
  account: 'حساب',
  qrCode: 'کد QR من',
  profile: 'پروفایل',
  profileEdit: 'ویرایش پروفایل',
  profileClearFailed:
    'سرور تأیید نکرد که بخش‌های خالی‌شده پاک شده‌اند. تغییرات شما حفظ شده است؛ دوباره تلاش کنید.',
  sessionManagement: 'نشست‌های فعال',
  supportContact: 'تماس با پشتیبانی',
  changePassword: 'تغییر رمز عبور',
  changePasswordSubtitle: 'رمز عبور فعلی را وارد کنید، سپس رمز جدید را انتخاب کنید.',
  passwordChanged: 'رمز عبور تغییر کرد.',
  passwordRecovered: 'رمز عبور تغییر کرد. اکنون می‌توانید وارد شوید.',
  changePhoneNumber: 'تغییر شمارهٔ موبایل',
  changePhoneSubtitle: 'کد تأیید را به شمارهٔ جدید می‌فرستیم.',
  phoneNumberChanged: 'شمارهٔ موبایل تغییر کرد.',
  selectLanguage: 'انتخاب زبان',
  settings: 'تنظیمات برنامه',
  help: 'راهنما',
  aboutUS: 'دربارهٔ ما',
  logout: 'خروج از حساب',
  deleteAccount: 'حذف حساب',
  sectionAccountSecurity: 'حساب و امنیت',
  theme: 'پوسته',
  themeSystem: 'خودکار',
  themeLight: 'روشن',
  themeDark: 'تیره',
  sectionPreferences: 'تنظیمات',
  sectionHelp: 'راهنما',
  personalInfo: 'اطلاعات شخصی',
  connectedAccounts: 'حساب‌های متصل',
  qrCodeTitle: 'پیوستن به خانه',
  qrCodeHint: 'این کد را به مالک خانه نشان دهید تا شما را اضافه کند.',
  qrCodeShare: 'اشتراک‌گذاری کد QR',
  qrCodeShareError: 'اشتراک‌گذاری در این گوشی ممکن نیست.',
  sessionsIntro:
    'دستگاه‌هایی که اکنون با حساب شما وارد شده‌اند. می‌توانید نشست‌های قدیمی را حذف کنید.',
  sessionsEmpty: 'دستگاهی برای نمایش نیست.',
  supportSectionContact: 'تماس',
  supportSectionWeb: 'وب و شبکه‌های اجتماعی',
  supportSectionLocation: 'نشانی',
};

export const access: Translated<typeof en.access> = {
  edit: 'ویرایش',
  use: 'استفاده',
  lock: 'قفل',
  view: 'فقط مشاهده',
  viewDescription:
    'وضعیت لحظه‌ای دستگاه‌ها را در کارت‌ها و پنجره‌ها می‌بیند. کنترل‌ها غیرفعال‌اند و ویرایش و تنظیمات فنی در دسترس نیست.',
  editDescription: 'می‌تواند دستگاه‌های این اتاق را کنترل و مدیریت کند.',
  useDescription: 'می‌تواند دستگاه‌ها را کنترل کند، اما نمی‌تواند این اتاق را ویرایش کند.',
  lockDescription: 'به این اتاق و دستگاه‌های آن دسترسی ندارد.',
  zoneLabel: 'دسترسی به %{name}',
  saving: 'در حال ذخیرهٔ دسترسی…',
};
