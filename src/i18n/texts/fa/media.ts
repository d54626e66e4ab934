import type { en } from '../en';
import type { Translated } from '../keys';

export const camera: Translated<typeof en.camera> = {
  camerasScreen: 'دوربین‌ها',
  cameraCreate: 'افزودن دوربین',
  cameraEdit: 'ویرایش دوربین',
  noCamera: 'هنوز دوربینی ندارید.',
  storageError: 'دوربین در این دستگاه ذخیره نشد. تغییرات شما حفظ شده است؛ دوباره تلاش کنید.',
};

export const music: Translated<typeof en.music> = {
  musicScreen: 'موسیقی',
  title: 'موسیقی',
  onTablet: 'در این تبلت',
  trackCount: '%{count} آهنگ',
  trackCountOne: '۱ آهنگ',
  search: 'جستجوی موسیقی',
  rescan: 'تازه‌سازی فهرست',
  checking: 'در حال بررسی دسترسی به موسیقی…',
  scanning: 'در حال یافتن موسیقی در این تبلت…',
  permissionTitle: 'اجازهٔ دسترسی به موسیقی',
  permissionMessage: 'برای دیدن و پخش موسیقی‌های این تبلت، اجازهٔ دسترسی به فایل‌های صوتی را بدهید.',
  permanentPermission:
    'مدیر می‌تواند دسترسی به فایل‌های صوتی را در تنظیمات اندروید فعال کند. سپس برگردید و «تازه‌سازی فهرست» را بزنید.',
  grantAccess: 'دادن اجازه',
  adminSettings: 'باز کردن تنظیمات پنل',
  chooseTitle: 'انتخاب موسیقی',
  chooseMessage: 'مرورگر خودش نمی‌تواند موسیقی پیدا کند. فایل‌ها را از این دستگاه انتخاب کنید.',
  chooseFiles: 'انتخاب فایل‌ها',
  emptyTitle: 'موسیقی پیدا نشد',
  emptyMessage:
    'فایل‌های MP3، M4A، AAC، WAV و FLAC این تبلت پخش می‌شوند. پس از افزودن فایل، «تازه‌سازی فهرست» را بزنید.',
  noMatchesTitle: 'آهنگی پیدا نشد',
  noMatchesMessage: 'نام دیگری را امتحان کنید یا جستجو را پاک کنید.',
  scanError: 'موسیقی‌های این تبلت خوانده نشد. دوباره تلاش کنید.',
  rescanError: 'فهرست تازه نشد. آهنگ‌های موجود همچنان در دسترس‌اند. دوباره تلاش کنید.',
  nowPlaying: 'آهنگ فعلی',
  selectTrack: 'برای شنیدن، آهنگی را از فهرست انتخاب کنید.',
  loadingTrack: 'در حال بارگذاری آهنگ…',
  pausedForVoice: 'توقف برای دستیار صوتی',
  playbackError: 'این آهنگ پخش نشد. دوباره تلاش کنید یا آهنگ بعدی را بزنید.',
  unavailableTrack:
    'آهنگ انتخاب‌شده دیگر در دسترس نیست. فهرست را تازه کنید یا آهنگ دیگری انتخاب کنید.',
  previous: 'آهنگ قبلی',
  next: 'آهنگ بعدی',
  play: 'پخش',
  pause: 'توقف',
  retry: 'تلاش دوباره',
  seek: 'موقعیت پخش',
  elapsed: 'زمان سپری‌شده',
  total: 'مدت کل',
  musicVolume: 'بلندی صدای موسیقی',
  playing: 'در حال پخش',
  paused: 'متوقف',
  selected: 'انتخاب‌شده',
};
