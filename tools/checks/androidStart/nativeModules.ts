import { randomUUID } from 'node:crypto';

/** Takes every call and gives the same answer to all, except for what is known better. */
export const answering = (known: object = {}, answer: () => unknown = () => undefined): object =>
  new Proxy(known, {
    get: (_, name) =>
      name in known || typeof name === 'symbol'
        ? Reflect.get(known, name)
        : // Some are classes, which no arrow function can be.
          function () {
            return answer();
          },
  });

const constants = (values: object) => ({ getConstants: () => values });
const screen = { width: 1080, height: 2220, scale: 3, fontScale: 1, densityDpi: 480 };
const emptyStore = (_: unknown, done: (problem: null, found: []) => void) => done(null, []);

/** What the app reads or waits for, module by module. Their other answers do not matter here. */
export function createAnswers(cloud: string): Record<string, object> {
  const secrets = new Map<string, string>();
  return {
    Appearance: { getColorScheme: () => 'light' },
    AppState: constants({ initialAppState: 'active' }),
    DeviceInfo: constants({
      Dimensions: { windowPhysicalPixels: screen, screenPhysicalPixels: screen },
    }),
    I18nManager: constants({ isRTL: false }),
    NativeMicrotasksCxx: { queueMicrotask },
    PlatformConstants: constants({ reactNativeVersion: {} }),
    SourceCode: constants({ scriptURL: 'file://app.js' }),
    StatusBarManager: constants({ HEIGHT: 24 }),

    ExpoCrypto: { randomUUID },
    ExpoFetchModule: requestsTo(cloud),
    ExpoNavigationBar: { setStyle: async () => {}, setHidden: async () => {} },
    ExpoSecureStore: {
      getValueWithKeyAsync: async (name: string) => secrets.get(name) ?? null,
      setValueWithKeyAsync: async (value: string, name: string) => void secrets.set(name, value),
      deleteValueWithKeyAsync: async (name: string) => void secrets.delete(name),
    },
    ExponentConstants: { manifest: '{}' },
    RNCAsyncStorage: { multiGet: emptyStore, multiSet: emptyStore, multiRemove: emptyStore },
    RNCNetInfo: { getCurrentState: async () => ({ type: 'cellular', isConnected: true }) },
    RNCSafeAreaContext: constants({
      initialWindowMetrics: {
        insets: { top: 24, bottom: 24, left: 0, right: 0 },
        frame: { x: 0, y: 0, width: 360, height: 740 },
      },
    }),
    RNGestureHandlerModule: { installUIRuntimeBindings: () => true },
  };
}

/** The base of all Expo modules. Nothing happens on this phone, so nobody is told. */
export class ExpoObject {
  addListener() {
    return { remove() {} };
  }
  removeListener() {}
  removeAllListeners() {}
}

/** The native half of `fetch`. Whatever service the app was built for, the local cloud answers. */
function requestsTo(cloud: string) {
  class NativeResponse extends ExpoObject {
    answer = new Response();
    get status() {
      return this.answer.status;
    }
    get _rawHeaders() {
      return [...this.answer.headers];
    }
    text() {
      return this.answer.text();
    }
  }
  class NativeRequest {
    #response: NativeResponse;
    constructor(response: NativeResponse) {
      this.#response = response;
    }
    async start(address: string, { method, headers }: RequestInit, body: BodyInit | null) {
      const { pathname, search } = new URL(address);
      this.#response.answer = await fetch(cloud + pathname + search, { method, headers, body });
    }
    cancel() {}
  }
  return { NativeRequest, NativeResponse };
}
