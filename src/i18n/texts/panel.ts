/** What only the wall panel says: English, then Persian. */
export const panelTexts = {
  settings: ['Panel settings', 'تنظیمات پنل'],
  loading: ['Checking what this panel may show…', 'در حال بررسی دسترسی‌های این پنل…'],
  unavailable: [
    'No permitted home is currently available. Retry, or unlock administrator settings to review home access.',
    'در حال حاضر خانه‌ای با دسترسی مجاز در دسترس نیست. دوباره تلاش کنید یا برای بررسی دسترسی خانه‌ها تنظیمات مدیر را باز کنید.',
  ],
  unreachable: [
    'The home cannot be read at the moment. The panel keeps trying by itself.',
    'فعلاً خواندن اطلاعات خانه ممکن نیست. پنل خودش دوباره تلاش می‌کند.',
  ],
  noConnection: [
    'There is no connection to the service. Try again once it is back.',
    'ارتباط با سرور برقرار نیست. وقتی دوباره برقرار شد، تلاش کنید.',
  ],
  rulesUnreadable: [
    'What this panel may show was stored, but cannot be read any more. Open the administrator settings and save the access anew.',
    'دسترسی‌های ذخیره‌شدهٔ این پنل دیگر خوانده نمی‌شود. تنظیمات مدیر را باز کنید و دسترسی‌ها را از نو ذخیره کنید.',
  ],
  storageError: [
    'Local storage failed. Nothing will be stored insecurely. Retry.',
    'ذخیره‌سازی محلی ناموفق بود. اطلاعات به‌صورت ناامن ذخیره نمی‌شود. دوباره تلاش کنید.',
  ],
  cancel: ['Cancel', 'انصراف'],
  back: ['Back', 'بازگشت'],
  all: ['All', 'همه'],
  selected: ['Selected', 'انتخابی'],
  homesTab: ['Homes', 'خانه‌ها'],
  featuresTab: ['Features', 'امکانات'],
  rulesTab: ['Home rules', 'محدودیت‌ها'],
  recoveryHelp: ['Forgot the PIN?', 'رمز را فراموش کرده‌اید؟'],
  hideRecovery: ['Hide PIN help', 'بستن راهنمای رمز'],
  discard: ['Discard changes', 'حذف تغییرات'],
  discardConfirm: [
    'Leave without saving? Your changes to the access settings will be lost.',
    'بدون ذخیره خارج می‌شوید؟ تغییرات دسترسی از بین می‌رود.',
  ],
  pinSaved: [
    'PIN changed. Administrator access is now locked.',
    'رمز تغییر کرد. دسترسی مدیر اکنون قفل است.',
  ],
  legacyStorageError: [
    'Legacy cameras could not be read. Other access settings are still available.',
    'خواندن دوربین‌های قدیمی ممکن نیست. سایر تنظیمات دسترسی همچنان در دسترس است.',
  ],
  unlock: ['Unlock', 'باز کردن قفل'],
  lock: ['Lock administrator access', 'قفل کردن دسترسی مدیر'],
  pin: ['Administrator PIN', 'رمز مدیر'],
  confirmPin: ['Repeat new PIN', 'تکرار رمز جدید'],
  wrongPin: [
    'The PIN is wrong. Enter all six digits again.',
    'رمز درست نیست. هر شش رقم را دوباره وارد کنید.',
  ],
  pinError: [
    'The PIN is wrong, or the two entries differ. Enter all six digits again.',
    'رمز درست نیست یا دو رمز یکسان نیستند. هر شش رقم را دوباره وارد کنید.',
  ],
  cooldown: [
    'Too many attempts. Try again in 60 seconds.',
    'تلاش بیش از حد. پس از ۶۰ ثانیه دوباره تلاش کنید.',
  ],
  recovery: [
    'Forgot PIN? Android Settings → Apps → this app → Storage → Clear storage. This removes sign-in, PIN, local cameras and preferences. Signing in again does not reset the PIN.',
    'رمز را فراموش کرده‌اید؟ تنظیمات اندروید ← برنامه‌ها ← این برنامه ← فضای ذخیره‌سازی ← پاک کردن داده‌ها. با این کار از حساب خارج می‌شوید و رمز، دوربین‌ها و تنظیمات این تبلت پاک می‌شود. ورود دوباره به حساب، به‌تنهایی رمز را پاک نمی‌کند.',
  ],
  scenes: ['Manual scenes', 'سناریوهای دستی'],
  missingRoom: [
    'Unavailable selected room — tap to remove',
    'اتاق انتخاب‌شده در دسترس نیست — برای برداشتن آن از این فهرست بزنید',
  ],
  missingScene: [
    'Unavailable/unverified approved scene — tap to remove',
    'سناریوی انتخاب‌شده در دسترس نیست — برای برداشتن آن از این فهرست بزنید',
  ],
  sceneWarning: [
    'An allowed scene can also switch devices in rooms that are not allowed here. If it is edited later, the panel runs the edited scene.',
    'سناریوی مجاز می‌تواند دستگاه‌های اتاق‌های غیرمجاز را هم کنترل کند. اگر سناریو بعداً در گوشی ویرایش شود، پنل همان سناریوی تازه را اجرا می‌کند.',
  ],
  permission: [
    'The backend denied access to scenes. No cached scenes are used.',
    'سرور دسترسی به سناریوها را رد کرد. از نسخهٔ ذخیره‌شده استفاده نمی‌شود.',
  ],
  voiceWarning: [
    'Voice can operate the entire current home and scenes excluded from this panel. Local room and scene exclusions do not limit voice commands.',
    'با فرمان صوتی می‌توان همهٔ این خانه را کنترل کرد، حتی اتاق‌ها و سناریوهایی را که در این پنل مجاز نیستند.',
  ],
  legacy: ['Cameras from earlier versions', 'دوربین‌های نسخه‌های قبلی'],
  legacyWarning: [
    'Only selected, successfully saved cameras are removed from legacy storage. Unselected or invalid records remain hidden.',
    'فقط دوربین‌های انتخاب‌شده و با موفقیت ذخیره‌شده از حافظهٔ قدیمی حذف می‌شوند. رکوردهای نامعتبر یا انتخاب‌نشده پنهان باقی می‌مانند.',
  ],
  migrationError: [
    'Some camera imports failed. Saved imports are retained; retry the remaining records.',
    'انتقال برخی دوربین‌ها ناموفق بود. موارد ذخیره‌شده حفظ شده‌اند؛ باقی‌مانده را دوباره امتحان کنید.',
  ],
  language: ['Language', 'زبان'],
  restart: ['Restart app', 'اجرای دوبارهٔ برنامه'],
  restartConfirm: [
    'Restart the installed application? This does not install an update.',
    'برنامهٔ نصب‌شده دوباره اجرا شود؟ این کار به‌روزرسانی نصب نمی‌کند.',
  ],
  restartFailed: [
    'The app could not be restarted. Please try again.',
    'برنامه دوباره اجرا نشد. دوباره تلاش کنید.',
  ],
  logout: ['Sign out', 'خروج از حساب'],
  microphoneRefused: [
    'An administrator can allow the microphone in Android Settings.',
    'مدیر می‌تواند اجازهٔ میکروفون را در تنظیمات اندروید بدهد.',
  ],
  android: ['Android settings', 'تنظیمات اندروید'],
  changePin: ['Change PIN', 'تغییر رمز'],
  denied: [
    'This action is unavailable on a shared panel.',
    'این عملیات در پنل مشترک در دسترس نیست.',
  ],
  noRooms: [
    'This panel may show none of the rooms of this home. An administrator can allow some in the panel settings, under “Panel access”.',
    'این پنل اجازهٔ نمایش هیچ‌کدام از اتاق‌های این خانه را ندارد. مدیر پنل می‌تواند در تنظیمات پنل، بخش «دسترسی‌های پنل»، اتاق‌ها را مجاز کند.',
  ],
  cameraInvalid: [
    'Enter a name and a valid HTTP, HTTPS or Android RTSP stream URL.',
    'نام دوربین و یک نشانی پخش معتبر از نوع HTTP، HTTPS یا (در اندروید) RTSP وارد کنید.',
  ],
  cameraLoading: ['Connecting to the camera…', 'در حال اتصال به دوربین…'],
  buffering: ['Receiving the picture…', 'در حال دریافت تصویر…'],
  cameraError: [
    'No picture is arriving from the camera. Check that it is on and connected, then try again.',
    'تصویر دوربین نمی‌رسد. روشن و متصل بودن دوربین را بررسی کنید و دوباره تلاش کنید.',
  ],
  cameraUnsupported: [
    'A browser cannot play this camera. A wall panel can.',
    'مرورگر نمی‌تواند تصویر این دوربین را پخش کند. پنل دیواری می‌تواند.',
  ],
  noCameras: [
    'This home has no cameras on this panel yet. An administrator can add them here.',
    'هنوز دوربینی برای این خانه در این پنل نیست. مدیر می‌تواند از همین‌جا اضافه کند.',
  ],
  info: [
    'Shared panel • local restrictions • APK updates only',
    'پنل مشترک • محدودیت‌های محلی • به‌روزرسانی فقط با APK',
  ],
  connected: ['Connected', 'متصل'],
  disconnected: ['Not connected', 'اتصال قطع است'],
  chooseHome: [
    'Choose the home that the cameras go to, and wait until its rooms are shown.',
    'خانه‌ای را که دوربین‌ها به آن می‌روند انتخاب کنید و صبر کنید تا اتاق‌هایش نمایش داده شوند.',
  ],
  settingsDescription: [
    'Anyone can change the appearance; everything else needs the administrator’s PIN.',
    'همه می‌توانند ظاهر برنامه را تغییر دهند؛ برای بقیهٔ تنظیمات، رمز مدیر لازم است.',
  ],
  administratorActive: ['Unlocked for the administrator', 'برای مدیر باز است'],
  administration: ['Administration', 'مدیریت'],
  unlockTitle: ['Unlock administration', 'باز کردن بخش مدیریت'],
  unlockDescription: ['Enter the administrator’s six-digit PIN.', 'رمز شش‌رقمی مدیر را وارد کنید.'],
  presetPin: [
    'The preset administrator PIN is still in use. Unlock, then change it to a private PIN.',
    'هنوز رمز اولیهٔ مدیر فعال است. قفل را باز کنید و رمزی شخصی بگذارید.',
  ],
  presetChangeReminder: [
    'The preset PIN is still in use: anybody who knows it can change this panel. Choose a private PIN.',
    'هنوز رمز اولیه فعال است و هر کس آن را بداند می‌تواند این پنل را تغییر دهد. رمزی شخصی بگذارید.',
  ],
  newPin: ['New PIN', 'رمز جدید'],
  savePin: ['Save PIN', 'ذخیرهٔ رمز'],
  secondsRemaining: ['seconds remaining', 'ثانیه باقی مانده است'],
  changePinDescription: [
    'Use six digits. Changing the PIN locks administrator access.',
    'از شش رقم استفاده کنید. با تغییر رمز، دسترسی مدیر قفل می‌شود.',
  ],
  automaticLock: [
    'Auto-lock after two idle minutes, sleep or backgrounding.',
    'قفل خودکار پس از دو دقیقه بیکاری، خواب پنل یا خروج از برنامه.',
  ],
  access: ['Panel access', 'دسترسی‌های پنل'],
  accessDescription: [
    'Choose what is available on this tablet. Changes take effect after saving.',
    'دسترسی‌های این تبلت را انتخاب کنید. تغییرات پس از ذخیره اعمال می‌شوند.',
  ],
  homes: ['Allowed homes', 'خانه‌های مجاز'],
  allHomesDescription: [
    'Includes accessible homes added in the future.',
    'شامل خانه‌هایی می‌شود که در آینده در دسترس قرار می‌گیرند.',
  ],
  emptyHomeSelection: [
    'An empty selection blocks every home. New homes stay excluded.',
    'انتخاب خالی دسترسی همهٔ خانه‌ها را می‌بندد. خانه‌های جدید مجاز نمی‌شوند.',
  ],
  missingHome: [
    'Unavailable selected home — tap to remove',
    'خانهٔ انتخاب‌شده در دسترس نیست — برای برداشتن آن از این فهرست بزنید',
  ],
  noHomes: ['This account has no homes.', 'این حساب خانه‌ای ندارد.'],
  features: ['Everyday features', 'امکانات روزمره'],
  feature_devices: ['Devices', 'دستگاه‌ها'],
  feature_scenes: ['Scenes', 'سناریوها'],
  feature_voice: ['Voice assistant', 'دستیار صوتی'],
  feature_music: ['Music', 'موسیقی'],
  feature_cameras: ['Cameras', 'دوربین‌ها'],
  voiceAvailable: [
    'Voice is available for this brand/account. This local switch does not change the server entitlement.',
    'دسترسی صوتی برای این برند/حساب فعال است. این کلید محلی مجوز سرور را تغییر نمی‌دهد.',
  ],
  voiceUnavailable: [
    'Voice is not enabled by the server for this brand/account. Your preference is saved, but voice stays unavailable until the server permits it.',
    'سرور دسترسی صوتی را برای این برند/حساب فعال نکرده است. انتخاب شما ذخیره می‌شود اما دستیار صوتی تا دریافت مجوز سرور در دسترس نیست.',
  ],
  cloudMobileOnly: [
    'Home/member management, device setup, editing, schedules and firmware tools remain mobile-only, even for an unlocked panel administrator.',
    'مدیریت خانه و اعضا، راه‌اندازی و ویرایش دستگاه‌ها، برنامه‌ریزی و ابزارهای فریم‌ور فقط در موبایل در دسترس‌اند؛ حتی برای مدیر واردشدهٔ پنل.',
  ],
  homeRules: ['Rules for one home', 'محدودیت‌های هر خانه'],
  homeRulesDescription: [
    "Choose a home to review its rules. This does not switch the home's everyday view.",
    'خانه‌ای را انتخاب کنید که می‌خواهید محدودیت‌هایش را ببینید. خانه‌ای که پنل نشان می‌دهد عوض نمی‌شود.',
  ],
  inspectHome: ['Choose a home', 'انتخاب خانه'],
  homeRevoked: [
    'This home is excluded by the home-access selection. Its saved rules will apply if you permit it again.',
    'این خانه در بخش «خانه‌ها» مجاز نیست. اگر دوباره مجاز شود، همین محدودیت‌ها به کار می‌رود.',
  ],
  roomsTitle: ['Rooms', 'اتاق‌ها'],
  allRoomsDescription: [
    'Includes new rooms added to this home.',
    'شامل اتاق‌های جدید این خانه می‌شود.',
  ],
  emptyRoomSelection: [
    'An empty selection hides every room and device. New rooms stay excluded.',
    'انتخاب خالی همهٔ اتاق‌ها و دستگاه‌ها را پنهان می‌کند. اتاق‌های جدید مجاز نمی‌شوند.',
  ],
  allScenesDescription: [
    'Includes new scenes added to this home.',
    'شامل سناریوهای جدید این خانه می‌شود.',
  ],
  emptySceneSelection: [
    'An empty selection blocks every manual scene. New scenes stay excluded.',
    'انتخاب خالی همهٔ سناریوهای دستی را می‌بندد. سناریوهای جدید مجاز نمی‌شوند.',
  ],
  sceneUnavailable: [
    'Scenes could not be refreshed. No cached scenes are shown. Retry when the connection is available.',
    'به‌روزرسانی سناریوها ممکن نیست. نسخهٔ ذخیره‌شده نمایش داده نمی‌شود. پس از برقراری اتصال دوباره تلاش کنید.',
  ],
  saveAccess: ['Save access', 'ذخیرهٔ دسترسی‌ها'],
  saveAccessDescription: [
    "Changes apply to this installation. Other homes' camera libraries are retained when access is revoked.",
    'تغییرات در همین نصب برنامه اعمال می‌شود. با لغو دسترسی، مجموعهٔ دوربین‌های خانه‌های دیگر حذف نمی‌شود.',
  ],
  accessSaved: ['Access saved.', 'دسترسی‌ها ذخیره شد.'],
  accessNotSaved: [
    'Not saved yet. Your changes are still here.',
    'هنوز ذخیره نشده است. تغییرات شما همین‌جاست.',
  ],
  accessUnavailable: ['The panel cannot show a home', 'نمایش خانه ممکن نیست'],
  applicationControls: ['Application', 'برنامه'],
  screenSaver: ['Screen saver', 'محافظ صفحه'],
  screenSaverDescription: [
    'After a while without a touch the panel shows a dim clock. The next touch wakes it.',
    'وقتی مدتی کسی پنل را لمس نکند، ساعتی کم‌نور نشان داده می‌شود. لمس بعدی آن را بیدار می‌کند.',
  ],
  screenSaverTimeout: ['Idle time', 'زمان بیکاری'],
  screenSaverTimeoutDescription: [
    'Music, voice, dialogs and typing keep the panel awake. This does not change the administrator auto-lock.',
    'موسیقی، دستیار صوتی، پنجره‌های باز و تایپ، پنل را بیدار نگه می‌دارند. قفل خودکار مدیر تغییر نمی‌کند.',
  ],
  screenSaverMinutes: ['%{minutes} min', '%{minutes} دقیقه'],
  saveScreenSaver: ['Save idle time', 'ذخیرهٔ زمان بیکاری'],
  screenSaverSaved: ['Screen saver saved.', 'محافظ صفحه ذخیره شد.'],
  screenSaverSaveError: [
    'Unable to save screen-saver settings. Your changes are kept; try again.',
    'تنظیمات محافظ صفحه ذخیره نشد. تغییرات شما همین‌جاست؛ دوباره تلاش کنید.',
  ],
  screenSaverLoading: ['Reading the screen-saver settings…', 'در حال خواندن تنظیمات محافظ صفحه…'],
  screenSaverLoadError: [
    'Unable to read screen-saver settings. Using the five-minute default; save to try again.',
    'خواندن تنظیمات محافظ صفحه ممکن نیست. زمان پیش‌فرض پنج دقیقه است؛ برای تلاش مجدد ذخیره کنید.',
  ],
  screenSaverDiscardConfirm: [
    'Leave without saving? The chosen idle time will be lost.',
    'بدون ذخیره خارج می‌شوید؟ زمان انتخاب‌شده از بین می‌رود.',
  ],
  screenSaverWake: ['Touch to wake', 'برای بیدار کردن لمس کنید'],
  logoutConfirm: [
    'Sign out of this shared panel? Local access settings and camera libraries stay on this tablet.',
    'از حساب این پنل خارج می‌شوید؟ تنظیمات دسترسی و دوربین‌ها روی این تبلت می‌مانند.',
  ],
  cameraMuted: ['Muted', 'بی‌صدا'],
  cameraViewing: ['On screen', 'در حال نمایش'],
  cameraEdit: ['Edit camera', 'ویرایش دوربین'],
} as const satisfies Record<string, readonly [english: string, persian: string]>;
