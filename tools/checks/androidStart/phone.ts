// Starts the app's Android JavaScript without Android: `node phone.ts <edition> <script>`.
// React Native, Expo and the app are the real ones; only what they ask of the phone is made up.
// The phone edition also signs in, down to the first room.
import { readFileSync } from 'node:fs';
import { SourceMap } from 'node:module';
import { setTimeout as wait } from 'node:timers/promises';
import { inspect, types } from 'node:util';
import vm from 'node:vm';
import '../../appImports.ts';
import { startLocalCloud } from '../../localCloud.ts';
import { createEngine } from './engine.ts';
import { namesInNativeCode } from './nativeCode.ts';
import { answering, createAnswers, ExpoObject } from './nativeModules.ts';
import { createScreen } from './screen.ts';

const { i18n } = await import('../../../src/i18n/i18n.ts');

/** Milliseconds for one step, on a machine that has much else to do. */
const PATIENCE = 20_000;

const [edition, script = ''] = process.argv.slice(2);

const linked = await namesInNativeCode();
const cloud = await startLocalCloud({ port: 0 });

const { promise: fault, reject: fail } = Promise.withResolvers<never>();
process.on('uncaughtException', fail).on('unhandledRejection', fail);

const screen = createScreen((view) => {
  const isKnown = /^(RCT|Android|Modal)/.test(view) || linked.has(view);
  if (!isKnown) fail(new Error(`No linked package has the native view ${view}`));
});

function startApp() {
  const answers = createAnswers(cloud.url);
  const modules = new Proxy(answers, {
    get: (_, name) =>
      typeof name === 'string' && linked.has(name) ? answering(answers[name]) : undefined,
  });
  // Animated values keep what they begin with.
  const animations = answering({ synchronizableGetDirty: () => false }, () => ({}));

  const world = Object.assign(createEngine(), {
    RN$Bridgeless: true,
    RN$LegacyInterop_UIManager_getConstants: () => ({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: () => null,
    RN$handleException(error: unknown) {
      fail(error);
      return true;
    },
    RN$registerCallableModule() {},
    __reanimatedModuleProxy: animations,
    __workletsModuleProxy: animations,
    expo: {
      EventEmitter: ExpoObject,
      NativeModule: ExpoObject,
      SharedObject: ExpoObject,
      SharedRef: ExpoObject,
      getViewConfig: () => null,
      modules,
    },
    nativeFabricUIManager: screen.manager,
    nativeLoggingHook() {},
    nativeModuleProxy: modules,
    nativePerformanceNow: () => performance.now(),

    cancelAnimationFrame: clearTimeout,
    clearInterval,
    clearTimeout,
    requestAnimationFrame: (draw: (now: number) => void) =>
      setTimeout(() => draw(performance.now()), 16),
    setInterval,
    setTimeout,
  });
  vm.runInContext(readFileSync(script, 'utf8'), world, 'app.js');
  world.RN$AppRegistry.runApplication('main', { rootTag: 1, initialProps: {} });
}

async function appears<Found>(what: string, find: () => Found | undefined): Promise<Found> {
  const began = Date.now();
  while (Date.now() - began < PATIENCE) {
    await wait(20);
    const found = find();
    if (found) return found;
  }
  throw new Error(`${what} does not appear, but: ${screen.labels().join(' | ')}`);
}

const label = (text: string) => appears(`"${text}"`, () => screen.find(text));
const field = (content: string) =>
  appears(`A field for "${content}"`, () => screen.findField(content));

async function signIn() {
  screen.press(await label(i18n.t('auth.signIn')));
  screen.type(await field('tel-national'), '7700900101');
  screen.type(await field('password'), 'owner-pass');
  screen.press(await label(i18n.t('auth.signIn')));
  screen.press(await label(i18n.t('intro.skip')));
  screen.press(await label(i18n.t('intro.done')));
  await label('Kitchen');
}

async function start() {
  startApp();
  await label(i18n.t('auth.signIn'));
  if (edition === 'phone') await signIn();
}

/** The message, and the places in the sources from which it came. */
function explain(error: unknown): string {
  if (!types.isNativeError(error)) return inspect(error);
  const map = new SourceMap(JSON.parse(readFileSync(`${script}.map`, 'utf8')));
  return String(error.stack)
    .replace(/app\.js:(\d+):(\d+)/g, (place, line, column) => {
      const origin = map.findOrigin(Number(line), Number(column));
      return 'fileName' in origin ? `${origin.fileName}:${origin.lineNumber}` : place;
    })
    .replace(/\n.*\/metro-require\/.*/g, '');
}

try {
  await Promise.race([fault, start()]);
} catch (error) {
  console.error(`The ${edition} edition does not start on Android.\n${explain(error)}`);
  process.exitCode = 1;
}
await cloud.stop();
process.exit();
