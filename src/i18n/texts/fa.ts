/*
 * The words that every Persian text keeps to.
 *
 * home, family: خانه
 * the home screen: صفحهٔ خانه
 * the phone that runs the app: گوشی
 * zone, room: اتاق
 * owner, admin, member: مالک، مدیر، عضو
 * access: دسترسی
 * sign in, sign out: ورود، خروج از حساب
 * session: نشست
 * password, verification code: رمز عبور، کد تأیید
 *
 * device, channel: دستگاه، کانال
 * gang of a wall switch: پل
 * online, offline: آنلاین، آفلاین
 * command: فرمان
 * settings, configuration: تنظیمات، پیکربندی
 * firmware, update: نرم‌افزار دستگاه، به‌روزرسانی
 * power of a room: مصرف برق
 * refresh, synchronize: تازه‌سازی، همگام‌سازی
 * cloud: سرور
 * gateway, datapoint: گیت‌وی، نقطهٔ داده
 * bridge: پل ارتباطی
 * remote, IR, RF: ریموت، مادون‌قرمز، رادیویی
 * learn, learned: یادگیری، آموخته‌شده
 * curtain, boiler, towel dryer: پرده، پکیج، حوله‌خشک‌کن
 * brightness: شدت نور
 *
 * scene, trigger, action, run: سناریو، شرط، اقدام، اجرا
 * menu of actions: گزینه‌ها
 *
 * An error says what happened, then what to do. A button is a verb or a noun ("تلاش دوباره"),
 * a sentence asks ("دوباره تلاش کنید"). Names of buttons stand in «». Compound words take a
 * half-space (U+200C), an ezafe after "ه" is written "هٔ", digits are Persian.
 */
import type { en } from './en';
import {
  requestState,
  publicWords,
  accessibility,
  color,
  number,
  moment,
  general,
  app,
  chat,
  permission,
  error,
  intro,
  form,
  confirm,
} from './fa/common';
import { auth, startup } from './fa/auth';
import { calendar } from './fa/calendar';
import { home } from './fa/home';
import { firmwarePolicy, doorbell, soravel, bridgeStatus } from './fa/devices';
import { modbusGateway } from './fa/modbusGateway';
import { sceneBuilder, scenes } from './fa/scenes';
import { actionGuide, triggerGuide } from './fa/sceneGuides';
import { products } from './fa/products';
import { camera, music } from './fa/media';
import { account, access } from './fa/account';
import type { Translated } from './keys';

export const fa: Translated<typeof en> = {
  rtl: true,
  firmwarePolicy,
  requestState,
  public: publicWords,
  accessibility,
  color,
  number,
  moment,
  general,
  auth,
  app,
  startup,
  home,
  access,
  products,
  camera,
  music,
  sceneBuilder,
  scenes,
  actionGuide,
  triggerGuide,
  calendar,
  account,
  chat,
  permission,
  error,
  intro,
  form,
  doorbell,
  soravel,
  bridgeStatus,
  modbusGateway,
  confirm,
};
