import type { en } from '../en';
import type { Translated } from '../keys';

export const requestState: Translated<typeof en.requestState> = {
  loadingTitle: 'در حال بارگذاری',
  loadingMessage: 'در حال دریافت تازه‌ترین اطلاعات…',
  errorTitle: 'این صفحه بارگذاری نشد',
  errorMessage: 'اتصال خود را بررسی کنید و دوباره تلاش کنید.',
  invalidMessage: 'پاسخ سرور نامعتبر بود. دوباره تلاش کنید.',
  emptyTitle: 'هنوز چیزی اینجا نیست',
  emptyMessage: 'اطلاعاتی برای نمایش وجود ندارد.',
  permissionTitle: 'دسترسی ندارید',
  permissionMessage: 'اجازهٔ دیدن این اطلاعات را ندارید.',
  refreshFailed: 'اطلاعات تازه نشد. اطلاعات قبلی همچنان نمایش داده می‌شود.',
  countriesEmpty: 'در حال حاضر هیچ کشوری برای انتخاب در دسترس نیست.',
  zonesEmpty: 'در حال حاضر اتاقی در دسترس نیست.',
  sceneDevicesEmpty: 'این خانه دستگاهی برای استفاده در سناریو ندارد.',
  reorderFailed: 'ترتیب جدید ذخیره نشد. ترتیب قبلی بازگردانده شد.',
  outdatedTitle: 'نسخهٔ تازه‌ای آمده است',
  outdatedMessage: 'این صفحه قدیمی‌تر از آن است. برای ادامه، صفحه را دوباره بارگذاری کنید.',
  reloadPage: 'بارگذاری دوبارهٔ صفحه',
  partTitle: 'این بخش نمایش داده نشد',
  partMessage: 'بقیهٔ برنامه مثل همیشه کار می‌کند.',
};

export const publicWords: Translated<typeof en.public> = {
  online: 'آنلاین',
  offline: 'آفلاین',
  stepLabel: 'مرحلهٔ %{n} از %{total}',
  accept: 'تأیید',
  cancel: 'انصراف',
  apply: 'اعمال',
  clear: 'پاک کردن',
  close: 'بستن',
  confirm: 'تأیید',
  on: 'روشن',
  off: 'خاموش',
  save: 'ذخیره',
  discard: 'حذف تغییرات',
  keepEditing: 'ادامهٔ ویرایش',
  back: 'بازگشت',
  connected: 'متصل',
  connecting: 'در حال اتصال…',
  warning: 'هشدار',
  zone: 'اتاق',
  channel: 'کانال',
  right: 'راست',
  left: 'چپ',
  gang: 'پل',
  relay: 'رله',
  selectRelay: 'انتخاب رله',
  increase: 'افزایش',
  decrease: 'کاهش',
  delete: 'حذف',
  tryAgain: 'تلاش دوباره',
  continue: 'ادامه',
};

export const accessibility: Translated<typeof en.accessibility> = {
  chooseOption: 'انتخاب گزینه',
  homeView: 'نمای خانه',
  rooms: 'اتاق‌ها',
  showPassword: 'نمایش رمز عبور',
  hidePassword: 'پنهان کردن رمز عبور',
  moreOptions: 'گزینه‌های بیشتر',
  play: 'پخش',
  pause: 'توقف',
  openCategory: 'باز کردن دستهٔ %{name}',
  openProduct: 'باز کردن محصول %{name}',
  clearSearch: 'پاک کردن جستجو',
};

export const color: Translated<typeof en.color> = {
  hue: 'رنگ',
  shade: 'پررنگی و روشنی رنگ',
  shadeValue: 'پررنگی \u200e%{saturation}٪، روشنی \u200e%{value}٪',
  white: 'سفید',
  warmWhite: 'سفید گرم',
  red: 'قرمز',
  orange: 'نارنجی',
  yellow: 'زرد',
  green: 'سبز',
  turquoise: 'فیروزه‌ای',
  blue: 'آبی',
  purple: 'بنفش',
  pink: 'صورتی',
};

export const number: Translated<typeof en.number> = {
  first: 'اول',
  second: 'دوم',
  third: 'سوم',
  fourth: 'چهارم',
};

export const moment: Translated<typeof en.moment> = {
  day: 'روز',
  month: 'ماه',
  year: 'سال',
};

export const general: Translated<typeof en.general> = {
  farsi: 'فارسی',
  english: 'انگلیسی',
  selectLanguageHint: 'برای تغییر زبان، برنامه دوباره اجرا می‌شود.',
  languageChangeFailed: 'زبان تغییر نکرد. دوباره تلاش کنید.',
};

export const app: Translated<typeof en.app> = {
  home: 'خانه',
  scenes: 'سناریوها',
  products: 'محصولات',
  cameras: 'دوربین‌ها',
  music: 'موسیقی',
  account: 'حساب',
  panelSettings: 'تنظیمات پنل',
  version: 'نسخهٔ ',
  poweredBy: 'Powered By',
  lastOnline: 'آخرین اتصال',
};

export const chat: Translated<typeof en.chat> = {
  messageText: 'پیام',
};

export const permission: Translated<typeof en.permission> = {
  galleryAccessFailed:
    'برنامه به گالری دسترسی ندارد. برای انتخاب تصویر، اجازهٔ دسترسی به گالری را بدهید.',
  cammeraAccessFailed: 'برای گرفتن عکس، اجازهٔ دسترسی به دوربین را بدهید.',
  cameraAccess: 'دسترسی به دوربین',
};

export const error: Translated<typeof en.error> = {
  required: 'این بخش را پر کنید.',
  phoneNumberLength: 'شمارهٔ موبایل باید ۱۰ رقم و بدون صفر اول باشد.',
  phoneNumberType: 'شمارهٔ موبایل باید فقط رقم باشد.',
  phoneNumberValid: 'شمارهٔ موبایل معتبر نیست.',
  passwordLenght: 'رمز عبور باید دست‌کم ۵ کاراکتر باشد.',
  passwordMatch: 'رمزهای عبور یکسان نیستند.',
  phoneNumberOrPasswordIncorrect: 'شمارهٔ موبایل یا رمز عبور درست نیست.',
  agreementRequired: 'برای ادامه، قوانین را بپذیرید.',
  codeLenght: 'کد تأیید باید یک عدد ۶ رقمی باشد.',
  codeType: 'کد تأیید باید ۶ رقم انگلیسی باشد.',
  codeIncorrect: 'کد تأیید درست نیست.',
  badRequest: 'خطایی رخ داد.',
  gone: 'این مورد دیگر وجود ندارد، یا دیگر به آن دسترسی ندارید.',
  serverLoss: 'ارتباط با سرور برقرار نشد.',
  tooManyRequests: 'تعداد درخواست‌ها زیاد است. کمی بعد دوباره تلاش کنید.',
  actionOn: '%{action} «%{name}»',
  notDone: 'انجام نشد: %{what}',
  perhapsNotDone: 'شاید انجام نشده باشد: %{what}',
  homeUnread: 'چیزی ذخیره نشد، چون اطلاعات خانه خوانده نشد. کمی بعد دوباره تلاش کنید.',
};

export const intro: Translated<typeof en.intro> = {
  next: 'بعدی',
  done: 'پایان',
  previous: 'قبلی',
  skip: 'رد شدن',
};

export const form: Translated<typeof en.form> = {
  firstName: 'نام',
  lastName: 'نام خانوادگی',
  email: 'ایمیل',
  birthDate: 'تاریخ تولد',
  city: 'شهر',
  country: 'کشور',
  phoneNumber: 'شمارهٔ موبایل',
  code: 'کد',
  password: 'رمز عبور',
  newPassword: 'رمز عبور جدید',
  zone: 'اتاق',
  deviceName: 'نام دستگاه',
  channelNumber: 'شمارهٔ کانال',
  status: 'وضعیت',
  familyName: 'نام خانه',
  zoneName: 'نام اتاق',
  wifiName: 'نام وای‌فای',
  sceneName: 'نام سناریو',
  automated: 'خودکار',
  date: 'تاریخ',
  startDate: 'تاریخ شروع',
  repeat: 'تکرار',
  time: 'ساعت',
  currentPassword: 'رمز عبور فعلی',
  locX: 'موقعیت افقی',
  locY: 'موقعیت عمودی',
  width: 'عرض',
  cameraName: 'نام دوربین',
  cameraUrl: 'نشانی پخش',
};

export const confirm: Translated<typeof en.confirm> = {
  deleteDeviceTitle: 'حذف دستگاه',
  deleteDevice:
    'این دستگاه حذف شود؟\nوضعیت‌هایی که در سناریوها برای آن تعیین شده‌اند نیز حذف می‌شوند.',
  leaveFamilyTitle: 'لغو عضویت در خانه',
  leaveFamily: 'عضویت شما در این خانه لغو شود؟',
  deleteFamilyTitle: 'حذف خانه',
  deleteFamily: 'این خانه حذف شود؟\nهمهٔ دستگاه‌ها و اتاق‌های آن نیز حذف می‌شوند.',
  userLogout: 'از حساب خود خارج می‌شوید؟',
  userDelete: 'حساب شما حذف شود؟\nهمهٔ اطلاعات شما نیز حذف می‌شود.',
  deleteSessionTitle: 'حذف نشست',
  deleteSession: 'این نشست حذف شود؟',
  deleteZoneTilte: 'حذف اتاق',
  deleteZone: 'این اتاق حذف شود؟\nدستگاه‌های آن نیز حذف می‌شوند.',
  deleteMemberTitle: 'حذف عضو',
  deleteMember: 'این عضو حذف شود؟\nدسترسی او به این خانه قطع می‌شود.',
  removeMemberTitle: 'این عضو از خانه حذف شود؟',
  removeMember: 'دسترسی او به همهٔ اتاق‌ها و دستگاه‌های این خانه قطع می‌شود.',
  makeAdminTitle: 'این عضو مدیر شود؟',
  makeAdmin: 'به همهٔ اتاق‌ها و تنظیمات خانه دسترسی کامل پیدا می‌کند.',
  removeAdminTitle: 'این عضو دیگر مدیر نباشد؟',
  removeAdmin: 'دسترسی مدیر را از دست می‌دهد و از آن پس دسترسی هر اتاق جداگانه تعیین می‌شود.',
  deleteSceneTitle: 'حذف سناریو',
  deleteScene: 'این سناریو حذف شود؟',
  backAndSave: 'پیش از بازگشت، تغییرات ذخیره شود؟',
  discardTitle: 'تغییرات حذف شود؟',
  discardBody: 'تغییرات ذخیره‌نشده از بین می‌رود.',
  saveInProgress: 'ذخیره هنوز تمام نشده است. تا پایان آن صبر کنید.',
  deleteCameraTitle: 'حذف دوربین',
  deleteCamera: 'این دوربین حذف شود؟',
};
