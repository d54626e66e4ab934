// Starts the app's Android JavaScript without Android: `node phone.ts <edition> <script>`.
// React Native, Expo and the app are the real ones; only what they ask of the phone is made up.
// Somebody signs in and uses the home; Android makes the screen anew, and a later release is tried.
import { readFileSync } from 'node:fs';
import { SourceMap } from 'node:module';
import { setTimeout as wait } from 'node:timers/promises';
import { inspect, types } from 'node:util';
import vm from 'node:vm';
import { startLocalCloud } from '../../localCloud.ts';
import { createEngine } from './engine.ts';
import { readNativeCode } from './nativeCode.ts';
import { createAnswers } from './nativeModules.ts';
import { createPerson } from './person.ts';
import { createScreen } from './screen.ts';
import { answering, ExpoObject, standInFor } from './standIns.ts';

const [edition, script = ''] = process.argv.slice(2);

/** Milliseconds for which an old screen lives on beside the new one. Below 0 the app was closed in between. */
const OVERLAPS = [0, 5, 30, 150, -50];

const native = await readNativeCode();
const cloud = await startLocalCloud({ port: 0, controls: true });

const { promise: fault, reject: fail } = Promise.withResolvers<never>();
process.on('uncaughtException', fail).on('unhandledRejection', fail);

const screen = createScreen((view) => {
  const isKnown = /^(RCT|Android|Modal)/.test(view) || native.names.has(view);
  if (!isKnown) fail(new Error(`No linked package has the native view ${view}`));
});

/** React Native knows each screen by a number: the first is 1, the next 11. */
let lastScreen = -9;

function startApp(version: string) {
  const callable = new Map<string, () => { emit: (event: string, news?: object) => void }>();
  const tell = (event: string, news?: object) =>
    callable.get('RCTDeviceEventEmitter')?.().emit(event, news);
  const answers: Record<string, object> = {
    ...createAnswers(cloud.url, tell),
    // Events go this way from a view to those around it.
    NativeDOMCxx: { getParentNode: screen.parentOf },
  };
  const modules = Object.fromEntries(
    [...native.modules].map(([name, form]) => [
      name,
      standInFor(name, form, answers[name] ?? {}, fail),
    ]),
  );
  // The only module whose form depends on the phone.
  modules.ExponentConstants = { manifest: '{}' };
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
    RN$registerCallableModule: callable.set.bind(callable),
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
  const code = readFileSync(script, 'utf8').replace(/(\\"version\\":\\")[^\\]+/, `$1${version}`);
  vm.runInContext(code, world, 'app.js');

  function draw() {
    lastScreen += 10;
    world.RN$AppRegistry.runApplication('main', { rootTag: lastScreen, initialProps: {} });
  }
  draw();
  return {
    tell,
    async makeScreenAnew(overlap: number) {
      const old = lastScreen;
      const end = () => world.RN$stopSurface(old);
      const [first, second] = overlap < 0 ? [end, draw] : [draw, end];
      first();
      if (overlap) await wait(Math.abs(overlap));
      second();
    },
  };
}

/** One bundle serves for all releases, since only the version in its settings differs. */
async function open(version: string) {
  const app = startApp(version);
  const person = createPerson({ screen, tell: app.tell, edition, control: cloud.control ?? '' });
  await person.seesTheStart(version);
  if (edition === 'phone') await person.waitsForACode(() => app.makeScreenAnew(0));
  await person.signsIn();
  return { app, person };
}

async function start() {
  const { app, person } = await open('5.7.7');
  await person.looksAround();
  await person.dimsALamp();
  await person.tapsTwice();
  await person.isRefusedTheMicrophone();
  await person.speaks();
  if (edition === 'phone') {
    await person.choosesAPicture();
    await person.watchesAVideo();
  }
  for (const overlap of OVERLAPS) {
    await app.makeScreenAnew(overlap);
    await person.switchesALamp();
  }
  await person.keepsTheHome(() => app.makeScreenAnew(0));
  await open('5.8.0');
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
  console.error(`The ${edition} edition does not work on Android.\n${explain(error)}`);
  process.exitCode = 1;
}
await cloud.stop();
process.exit();
