import { hash, randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { gestures } from './finger.ts';
import { ExpoObject } from './standIns.ts';

/** Tells JavaScript what happened on the phone. */
type Tell = (event: string, news: object) => void;

const CACHE = 'file:///data/cache/';
const PICTURE = `${CACHE}picture.png`;
const RECORDING = `${CACHE}recording.m4a`;

const constants = (values: object) => ({ getConstants: () => values });
const screen = { width: 1080, height: 2220, scale: 3, densityDpi: 480 };
export function sizesWith(fontScale: number) {
  const sizes = { ...screen, fontScale };
  return { windowPhysicalPixels: sizes, screenPhysicalPixels: sizes };
}
const granted = async () => ({ granted: true });

/** What the app reads or waits for, module by module. Their other answers do not matter here. */
export function createAnswers(cloud: string, tell: Tell): Record<string, object> {
  const secrets = new Map<string, string>();
  let isMicrophoneAllowed = false;
  /** Refused at first: people change their mind. */
  async function askForMicrophone() {
    const allowed = isMicrophoneAllowed;
    isMicrophoneAllowed = true;
    return { granted: allowed };
  }
  return {
    Appearance: { getColorScheme: () => 'light' },
    AppState: constants({ initialAppState: 'active' }),
    DeviceInfo: constants({ Dimensions: sizesWith(1) }),
    IntentAndroid: { openSettings: async () => void opened.push('settings') },
    I18nManager: constants({ isRTL: false }),
    NativeMicrotasksCxx: { queueMicrotask },
    PlatformConstants: constants({ reactNativeVersion: {} }),
    SourceCode: constants({ scriptURL: 'file://app.js' }),
    StatusBarManager: constants({ HEIGHT: 24 }),
    WebSocketModule: connectionsTo(cloud, tell),

    ExpoAudio: { ...sound, requestRecordingPermissionsAsync: askForMicrophone },
    ExpoCrypto: {
      randomUUID,
      digestStringAsync: async (_: unknown, text: string) => hash('sha256', text),
    },
    ExpoFetchModule: requestsTo(cloud),
    ExpoSecureStore: {
      getValueWithKeyAsync: async (name: string) => secrets.get(name) ?? null,
      setValueWithKeyAsync: async (value: string, name: string) => void secrets.set(name, value),
      deleteValueWithKeyAsync: async (name: string) => void secrets.delete(name),
    },
    ExpoMediaLibraryNext: { getPermissionsAsync: granted, Query: Music },
    ExponentImagePicker: {
      requestMediaLibraryPermissionsAsync: granted,
      launchImageLibraryAsync: async () => ({
        canceled: false,
        assets: [{ uri: PICTURE, fileName: 'picture.png', mimeType: 'image/png' }],
      }),
    },
    FileSystem: storage(),
    RNCAsyncStorage: records(),
    RNCNetInfo: { getCurrentState: async () => ({ type: 'cellular', isConnected: true }) },
    RNCSafeAreaContext: constants({
      initialWindowMetrics: {
        insets: { top: 24, bottom: 24, left: 0, right: 0 },
        frame: { x: 0, y: 0, width: 360, height: 740 },
      },
    }),
    RNGestureHandlerModule: {
      createGestureHandler: (kind: string, gesture: number) =>
        void gestures.set(gesture, { kind, limits: {} }),
      setGestureHandlerConfig: (gesture: number, limits: object) =>
        void Object.assign(gestures.get(gesture) ?? {}, { limits }),
      installUIRuntimeBindings: () => true,
    },
  };
}

/** The native half of `fetch`. Whatever service the app was built for, the local cloud answers. */
function requestsTo(cloud: string) {
  const answers = new WeakMap<NativeResponse, Response>();
  class NativeResponse extends ExpoObject {
    get status() {
      return answers.get(this)?.status;
    }
    get _rawHeaders() {
      return [...(answers.get(this)?.headers ?? [])];
    }
    text() {
      return answers.get(this)?.text();
    }
  }
  class NativeRequest extends ExpoObject {
    #response: NativeResponse;
    constructor(response: NativeResponse) {
      super();
      this.#response = response;
    }
    async start(address: string, { method, headers }: RequestInit, body: BodyInit | null) {
      const { pathname, search } = new URL(address);
      const answer = await fetch(cloud + pathname + search, { method, headers, body });
      answers.set(this.#response, answer);
    }
  }
  return { NativeRequest, NativeResponse };
}

/** The native half of `WebSocket`, to the same cloud. */
function connectionsTo(cloud: string, tell: Tell) {
  const sockets = new Map<number, WebSocket>();
  return {
    connect(address: string, _protocols: unknown, _options: unknown, id: number) {
      const { pathname, search } = new URL(address);
      const socket = new WebSocket(cloud.replace('http', 'ws') + pathname + search);
      sockets.set(id, socket);
      socket.addEventListener('open', () => tell('websocketOpen', { id }));
      socket.addEventListener('message', ({ data }) => tell('websocketMessage', { id, data }));
      socket.addEventListener('close', ({ code }) => tell('websocketClosed', { id, code }));
      socket.addEventListener('error', () => tell('websocketFailed', { id }));
    },
    send: (text: string, id: number) => sockets.get(id)?.send(text),
    close: (code: number, reason: string, id: number) => sockets.get(id)?.close(code, reason),
  };
}

/** What else of Android was opened: this app's page in its settings. */
export const opened: string[] = [];

/** The addresses of all sounds that were played. */
export const heard: string[] = [];

/** Records in no time, and plays everything to its end at once. */
const sound = {
  AudioRecorder: class extends ExpoObject {
    uri = '';
    isRecording = false;
    async prepareToRecordAsync() {
      this.uri = RECORDING;
    }
    getStatus() {
      return { canRecord: this.uri !== '' };
    }
    record() {
      this.isRecording = true;
    }
    async stop() {
      this.isRecording = false;
    }
  },
  AudioPlayer: class extends ExpoObject {
    currentStatus = { playbackState: 'ready', isLoaded: true, isBuffering: false, duration: 1 };
    #source: string;
    constructor({ uri }: { uri: string }) {
      super();
      this.#source = uri;
    }
    play() {
      heard.push(this.#source);
      this.emit('playbackStatusUpdate', { ...this.currentStatus, didJustFinish: true });
    }
  },
};

/** Whatever is looked for, there is one song. */
class Music extends ExpoObject {
  eq() {
    return this;
  }
  orderBy() {
    return this;
  }
  limit() {
    return this;
  }
  offset() {
    return this;
  }
  async exeForMetadata() {
    return [{ id: 'content://song', filename: 'Song.mp3', duration: 60_000 }];
  }
}

/** What outlives the app, in the form of AsyncStorage. */
function records() {
  type Done<Found> = (problem: null, found?: Found) => void;
  const kept = new Map<string, string>();
  return {
    getAllKeys: (done: Done<string[]>) => done(null, [...kept.keys()]),
    multiGet: (names: string[], done: Done<(string | null)[][]>) =>
      done(
        null,
        names.map((name) => [name, kept.get(name) ?? null]),
      ),
    multiSet(entries: [string, string][], done: Done<never>) {
      entries.forEach(([name, text]) => kept.set(name, text));
      done(null);
    },
    multiRemove(names: string[], done: Done<never>) {
      names.forEach((name) => kept.delete(name));
      done(null);
    },
  };
}

function storage() {
  const files = new Map([
    [PICTURE, new Uint8Array(readFileSync('src/app/assets/favicon.png'))],
    [RECORDING, new Uint8Array(1000)],
  ]);
  class FileSystemPath extends ExpoObject {
    uri: string;
    constructor(uri: string) {
      super();
      this.uri = uri;
    }
  }
  class FileSystemFile extends FileSystemPath {
    get exists() {
      return files.has(this.uri);
    }
    get size() {
      return files.get(this.uri)?.length ?? 0;
    }
    async bytes() {
      return files.get(this.uri);
    }
    async write(content: string, { encoding }: { encoding: BufferEncoding }) {
      files.set(this.uri, new Uint8Array(Buffer.from(content, encoding)));
    }
    delete() {
      files.delete(this.uri);
    }
  }
  return { cacheDirectory: CACHE, FileSystemDirectory: FileSystemPath, FileSystemFile };
}
