import type { en } from '../en';
import type { Translated } from '../keys';

export const products: Translated<typeof en.products> = {
  categoryList: 'دسته‌ها',
  productList: 'محصولات',
  productDetail: 'جزئیات محصول',
  descriptions: 'توضیحات',
  tutorials: 'آموزش',
  registration: 'ثبت',
  headerTitle: 'محصولات',
  headerSubtitle: 'برای دیدن محصولات، یک دسته را انتخاب کنید.',
  searchCategories: 'جستجوی دسته‌ها',
  searchProducts: 'جستجوی محصولات',
  categoriesCount: '%{count} دسته',
  categoriesCountOne: '۱ دسته',
  productsCount: '%{count} محصول',
  productsCountOne: '۱ محصول',
  noCategoriesTitle: 'هنوز دسته‌ای نیست',
  noCategoriesHint: 'دسته‌ها وقتی آماده شوند اینجا نمایش داده می‌شوند.',
  noProductsTitle: 'محصولی پیدا نشد',
  noProductsHint: 'عبارت دیگری را جستجو کنید.',
  noResultsTitle: 'نتیجه‌ای پیدا نشد',
  noResultsHint: 'برای دیدن نتایج بیشتر، جستجو را تغییر دهید.',
  viewProducts: 'دیدن محصولات',
  addDevice: 'افزودن دستگاه',
  setupSteps: 'مراحل ثبت دستگاه',
  stepBlinkTitle: 'دستگاه را روشن کنید',
  stepConnectTitle: 'به وای‌فای دستگاه وصل شوید',
  stepCredentialsTitle: 'اطلاعات وای‌فای را وارد کنید',
  stepValidateTitle: 'بررسی وای‌فای',
  stepRegisterTitle: 'ثبت دستگاه',
  registrationProgressTitle: 'در حال ثبت دستگاه',
  registrationProgressHint: 'تا پایان ثبت، برنامه را باز نگه دارید.',
  registrationSuccessTitle: 'دستگاه ثبت شد',
  registrationSuccessHint: 'دستگاه را به آخرین نسخه به‌روزرسانی کنید.',
  registeredInRoom: 'دستگاه اکنون در «%{room}» است.',
  registeredInHome: 'آن را در صفحهٔ خانه می‌بینید.',
  registrationFailTitle: 'مشکلی پیش آمد',
  tryAgain: 'تلاش دوباره',
  goToHome: 'رفتن به صفحهٔ خانه',
  registrationDeleting: 'در حال لغو…',
  registrationUnsuccessful: 'ثبت دستگاه انجام نشد.',
  registrationDuplicate: 'این دستگاه قبلاً ثبت شده است.',
  registrationNonSmart: 'این دستگاه هوشمند نیست. با پشتیبانی تماس بگیرید.',
  registrationExpired: 'سرویس این دستگاه منقضی شده است.',
  registrationUnauthorized: 'این دستگاه مجاز نیست.',
  otherHomeTitle: 'این دستگاه برای خانهٔ دیگری است',
  openItsHome: 'رفتن به خانهٔ آن',
  registrationFamilyRequired:
    'پیش از ثبت این دستگاه، یک خانه را انتخاب کنید و تا بارگذاری آن صبر کنید.',
  provisioningPaused:
    'ثبت دستگاه موقتاً متوقف شده است. برای ادامه، برنامه را باز نگه دارید و اتصال لازم را دوباره برقرار کنید.',
  provisioningConnectionTimeout:
    'ارتباط با دستگاه برقرار نشد. به شبکهٔ وای‌فای آن وصل شوید و دوباره تلاش کنید.',
  provisioningCredentialsFailed:
    'دستگاه اطلاعات وای‌فای را نپذیرفت. اتصال را بررسی کنید و دوباره تلاش کنید.',
  provisioningInvalidResponse: 'پاسخ دستگاه یا سرور نامعتبر بود. دوباره تلاش کنید.',
  provisioningRestartingTitle: 'در حال راه‌اندازی دوبارهٔ دستگاه',
  provisioningRestartingHint: 'صبر کنید تا دستگاه دوباره راه بیفتد و به شبکهٔ وای‌فای شما وصل شود.',
  provisioningConfirming: 'دستگاه ثبت شد؛ در انتظار آنلاین شدن آن…',
  provisioningRecovering: 'دستگاه آنلاین نشد. ثبت ناتمام به‌طور ایمن لغو می‌شود.',
  provisioningRegistrationTimeout: 'سرور به‌موقع پاسخ نداد. دوباره تلاش کنید.',
  provisioningConfirmationTimeout: 'دستگاه ثبت شد اما به‌موقع آنلاین نشد. ثبت ناتمام لغو شد.',
  provisioningCleanupFailed:
    'دستگاه آنلاین نشد و ثبت ناتمام هم لغو نشد. به صفحهٔ خانه برگردید و پیش از تلاش دوباره، فهرست دستگاه‌ها را بررسی کنید.',
  PlaceNearRouter: 'دستگاه را در محدودهٔ وای‌فای و نزدیک مودم بگذارید.',
  connectPhoneToAp: 'وای‌فای گوشی را به شبکهٔ زیر وصل کنید و به برنامه برگردید.',
  goToWifiSetupPage: 'رفتن به تنظیم وای‌فای',
  wifiSettings: 'باز کردن تنظیمات وای‌فای',
  enterWiFiCredentials: 'نام و رمز شبکهٔ وای‌فای خود را وارد کنید.',
  notSupported: 'برای استفاده از این دستگاه، برنامه را به‌روزرسانی کنید.',
  blinkingAndAccept: 'دستگاه آمادهٔ ثبت است',
  nearbyNetworks: 'شبکه‌های نزدیک',
  scanningNetworks: 'در حال جستجوی شبکه‌ها…',
  noNetworksFound: 'شبکه‌ای پیدا نشد. دستگاه را به مودم نزدیک‌تر کنید و فهرست را تازه کنید.',
  selectNetworkPrompt: 'انتخاب شبکه',
  noNetworksShort: 'شبکه‌ای پیدا نشد',
  rescan: 'تازه‌سازی فهرست',
  hiddenNetworkManual: 'شبکه پنهان است؟ نام آن را بنویسید',
  chooseFromList: 'انتخاب از شبکه‌های نزدیک',
  validationTestingTitle: 'در حال بررسی اتصال وای‌فای',
  validationTestingHint:
    'تا پایان بررسی، به وای‌فای دستگاه وصل بمانید. این کار شاید تا یک دقیقه طول بکشد.',
  validationSuccessTitle: 'وای‌فای متصل شد',
  validationSuccessHint: 'دستگاه دوباره راه‌اندازی می‌شود. گوشی را به وای‌فای همیشگی خود وصل کنید.',
  validationFailTitle: 'اتصال وای‌فای برقرار نشد',
  validationFailHint:
    'دستگاه با این اطلاعات وصل نشد. نام و رمز وای‌فای را بررسی کنید و دوباره تلاش کنید.',
  wifiNameReason:
    'اگر گوشی اجازهٔ موقعیت مکانی خواست، برای دانستن نام وای‌فای شماست؛ برنامه بعداً آن را برایتان پر می‌کند.',
  wifiNameRefused:
    'بدون اجازهٔ موقعیت مکانی، گوشی نام وای‌فای شما را به برنامه نمی‌گوید. می‌توانید بعداً آن را انتخاب کنید یا بنویسید.',
  connectionWait:
    'برنامه تا سه دقیقه دنبال دستگاه می‌گردد و چند ثانیه پس از وصل شدن گوشی به این شبکه، خودش ادامه می‌دهد. اگر گوشی هشدار داد که این شبکه اینترنت ندارد، به آن وصل بمانید.',
  connectionOnlyWifi:
    'اینترنت همراه و وی‌پی‌ان را تا مرحلهٔ آخر خاموش نگه دارید. اگر یکی از آن‌ها روشن باشد، شاید گوشی دستگاه را پیدا نکند.',
  connectionAdvice:
    'ببینید که دستگاه هنوز آمادهٔ ثبت است، گوشی به شبکهٔ بالا وصل است و اینترنت همراه و وی‌پی‌ان خاموش‌اند.',
  connectionPausedAdvice: 'گوشی را دوباره به وای‌فای دستگاه وصل کنید؛ برنامه خودش ادامه می‌دهد.',
  validationAdvice: 'اگر نشد، می‌توانید نام و رمز را دوباره وارد کنید.',
  restartingAdvice: 'این کار چند ثانیه طول می‌کشد. گوشی را دوباره به وای‌فای خودتان وصل کنید.',
  registeringAdvice:
    'این کار معمولاً کمتر از یک دقیقه و حداکثر سه دقیقه طول می‌کشد. گوشی باید دوباره به وای‌فای خودتان وصل باشد. اگر نشد، می‌توانید دوباره تلاش کنید.',
  confirmingAdvice:
    'این کار کمتر از یک دقیقه طول می‌کشد. اگر دستگاه آنلاین نشود، ثبت آن لغو می‌شود و می‌توانید دوباره تلاش کنید.',
  recoveringAdvice: 'این کار حداکثر نیم دقیقه طول می‌کشد. پس از آن می‌توانید دوباره تلاش کنید.',
  offlineAdvice:
    'گوشی اینترنت ندارد. آن را دوباره به وای‌فای خودتان وصل کنید یا اینترنت همراه را روشن کنید؛ برنامه خودش ادامه می‌دهد.',
  supportAdvice: 'با پشتیبانی تماس بگیرید. راه‌های تماس در بخش حساب است.',
  forbiddenAdvice:
    'فقط کسی که اجازهٔ تغییر این خانه را دارد می‌تواند به آن دستگاه اضافه کند. از مالک خانه بخواهید این کار را انجام دهد.',
  duplicateAdvice:
    'این دستگاه در یک خانه ثبت شده است، شاید در همین خانه. اول آن را از آنجا حذف کنید و بعد دوباره اضافه کنید.',
  blankInWifiName:
    'در ابتدا یا انتهای این نام یک فاصله هست. اگر نام وای‌فای شما آن را ندارد، فاصله را پاک کنید.',
  wifiNotSeen:
    'دستگاه این وای‌فای را نمی‌بیند؛ شاید شبکهٔ ۵ گیگاهرتز باشد. شبکهٔ دیگری را از فهرست انتخاب کنید، یا اگر شبکه پنهان است ادامه دهید.',
  deviceNotOnWifi:
    'دستگاه به وای‌فایی که به آن داده شد وصل نشد. شاید نام یا رمز آن اشتباه نوشته شده باشد، یا شبکهٔ ۵ گیگاهرتز باشد که بسیاری از دستگاه‌ها آن را نمی‌بینند.',
  deviceNotOnWifiAdvice:
    'اگر دستگاه دیگر آمادهٔ ثبت نیست، آن را دوباره آماده کنید و وای‌فای را دوباره وارد کنید.',
  deviceNotYetOnWifi:
    'دستگاه هنوز به وای‌فای شما وصل نشده است. اگر شاید نام یا رمز را اشتباه نوشته‌اید، دوباره واردشان کنید.',
  enterWifiAgain: 'وارد کردن دوبارهٔ وای‌فای',
  registrationTimeoutAdvice:
    'شاید دستگاه نتوانسته به وای‌فای شما وصل شود. اگر بار بعد هم نشد، برگردید، از اول شروع کنید و نام و رمز وای‌فای را بررسی کنید.',
  confirmationTimeoutAdvice: 'دستگاه را به مودم نزدیک‌تر کنید و دوباره تلاش کنید.',
};
