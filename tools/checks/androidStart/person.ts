import { setTimeout as wait } from 'node:timers/promises';
import '../../appImports.ts';
import { commandsTo, createCloudControls } from '../../../e2e/cloudControls.ts';
import { tap, touch } from './finger.ts';
import { heard, opened, sizesWith } from './nativeModules.ts';
import type { createScreen, View } from './screen.ts';

const { i18n } = await import('../../../src/i18n/i18n.ts');
const { panelText } = await import('../../../src/i18n/panelText.ts');

/** Milliseconds for one step, on a machine that has much else to do. */
const PATIENCE = 20_000;

/** A dimmer of the seeded home, by its registration's key. */
const LAMP = 7;
/** A lamp that can only be switched. */
const SWITCH = 1;

interface Phone {
  screen: ReturnType<typeof createScreen>;
  /** Tells the app what happened on the phone. */
  tell: (event: string, news?: object) => void;
  edition: string | undefined;
  /** Address of the local cloud's test controls. */
  control: string;
}

/** Somebody with the phone in the hand. */
export function createPerson({ screen, tell, edition, control }: Phone) {
  const isPanel = edition === 'panel';
  const cloud = createCloudControls(control);
  const pressBack = () => tell('hardwareBackPress');

  async function until<Found>(what: string, look: () => Found | Promise<Found>) {
    const began = Date.now();
    while (Date.now() - began < PATIENCE) {
      const found = await look();
      if (found) return found;
      await wait(20);
    }
    throw new Error(`${what} does not appear, but: ${screen.labels().join(' | ')}`);
  }
  const see = (text: string) => until(`"${text}"`, () => screen.find(text));
  const press = async (text: string) =>
    screen.press(await until(`A button "${text}"`, () => screen.findButton(text)));
  const fill = async (content: string, text: string) =>
    screen.type(await until(`A field for "${content}"`, () => screen.findField(content)), text);

  /** In Android's settings. The screen stays, and draws itself anew. */
  async function changesTheLetters() {
    for (const fontScale of [2, 1]) {
      tell('didUpdateDimensions', sizesWith(fontScale));
      await wait(50);
    }
  }

  return {
    async seesTheStart(version: string) {
      await see(i18n.t('auth.signIn'));
      await until(`Version ${version}`, () =>
        screen.labels().some((text) => text.includes(version)),
      );
    },

    /** Looks for the SMS elsewhere, and comes back to a new screen. */
    async waitsForACode(makeScreenAnew: () => Promise<void>) {
      await press(i18n.t('auth.createAccount'));
      await fill('tel-national', '7700900200');
      screen.press(await until('The agreement', () => screen.findRole('checkbox')));
      await press(i18n.t('auth.continueAction'));
      await see(i18n.t('auth.verifySubtitle'));
      await makeScreenAnew();
      await until('The first screen', () => !screen.find(i18n.t('auth.verifySubtitle')));
      await press(i18n.t('auth.createAccount'));
      await see(i18n.t('auth.verifySubtitle'));
      for (const step of [i18n.t('auth.signupSubtitle'), i18n.t('auth.signIn')]) {
        pressBack();
        await see(step);
      }
    },

    async signsIn() {
      await press(i18n.t('auth.signIn'));
      await fill('tel-national', '7700900101');
      await changesTheLetters();
      const typed = screen.findField('tel-national')?.props.text;
      if (typed !== '7700900101') throw new Error(`Of the number is left: ${String(typed)}`);
      await fill('password', 'owner-pass');
      await press(i18n.t('auth.signIn'));
      if (!isPanel) {
        await press(i18n.t('intro.skip'));
        await press(i18n.t('intro.done'));
      }
      await see('Kitchen');
    },

    async looksAround() {
      const tabs = isPanel
        ? {
            [i18n.t('scenes.sceneScreen')]: 'Good evening',
            [i18n.t('app.music')]: 'Song',
            [i18n.t('camera.camerasScreen')]: panelText('noCameras'),
            [i18n.t('app.panelSettings')]: panelText('administration'),
          }
        : {
            [i18n.t('scenes.sceneScreen')]: 'Good evening',
            [i18n.t('app.products')]: 'Lighting',
            [i18n.t('app.account')]: 'Demo Owner',
          };
      for (const [tab, content] of Object.entries(tabs)) {
        await press(tab);
        await see(content);
      }
      await press(i18n.t('app.home'));
    },

    async dimsALamp() {
      await press(i18n.t('home.viewDevices'));
      await press(`Reading lamp, ${i18n.t('public.online')}`);
      const slider = await until('A slider', () => {
        const found = screen.findRole('slider');
        return found && isLaidOut(found) ? found : undefined;
      });
      // Slanted scrolls that begin on the slider, short and long ones, leave the lamp alone.
      for (const slant of [0.2, 0.7]) {
        for (const way of [12, 60]) {
          const scroll = touch(screen, slider, { x: 200, y: 20 });
          for (let up = 2; up <= way; up += 2) scroll.move(200 + slant * up, 20 - up);
          scroll.lift();
        }
      }
      const finger = touch(screen, slider, { x: 230, y: 20 });
      for (const place of [200, 150, 100]) finger.move(place);
      const early = await commandsTo(cloud, LAMP);
      finger.lift();
      await until('A command', async () => (await commandsTo(cloud, LAMP)).length);
      // If one press sent two commands, the second one would follow at once.
      await wait(200);
      const told = JSON.stringify([early, await commandsTo(cloud, LAMP)]);
      if (told !== '[[],[[0,{"brightness":26}]]]') throw new Error(`The lamp was told ${told}`);
      await press(i18n.t('public.close'));
    },

    async switchesALamp() {
      await see(i18n.t('home.connectionConnected'));
      await press(i18n.t('home.viewDevices'));
      const { last } = await cloud.journal();
      await press('Lamp');
      await until('A command', async () => (await commandsTo(cloud, SWITCH, last)).length);
    },

    /** Nothing takes the home from a new screen because it cannot be read just now. */
    async keepsTheHome(makeScreenAnew: () => Promise<void>) {
      const restore = await cloud.rule({ path: 'family/deep/*', drop: true });
      await makeScreenAnew();
      // By then the app knows that it cannot be read.
      await wait(500);
      await see('Lake House');
      await restore();
    },

    async isRefusedTheMicrophone() {
      await press(i18n.t('home.voice.startRecording'));
      if (!isPanel) {
        await press(i18n.t('home.voice.openSettings'));
        await until("Android's settings", () => opened.length);
        return;
      }
      await press(i18n.t('music.adminSettings'));
      await see(panelText('administration'));
      if (opened.length) throw new Error("Anybody gets into the panel's Android settings");
      await press(i18n.t('app.home'));
    },

    /** The second tap of a double one that began beside a lamp is not meant for it. */
    async tapsTwice() {
      const lamp = await until('A lamp', () => screen.findButton('Lamp'));
      const told = async () => (await commandsTo(cloud, SWITCH)).length;
      tap(screen, await see('Living room'), 1000);
      tap(screen, lamp, 1300);
      await wait(200);
      tap(screen, lamp, 2000);
      await until('A command', told);
      if ((await told()) !== 1) throw new Error('The second tap of a double one did something');
    },

    async speaks() {
      await press(i18n.t('home.voice.startRecording'));
      await press(i18n.t('home.voice.stopRecording'));
      await see(i18n.t('home.voice.statusSuccess'));
      await until('The spoken answer', () => heard.length);
    },

    async choosesAPicture() {
      await press(i18n.t('app.account'));
      await press('Demo Owner');
      await press(i18n.t('account.profileEdit'));
      await until('The picture', () => screen.findImage('picture.png'));
      await press(i18n.t('public.save'));
      await until('The picture in the cloud', async () =>
        JSON.stringify((await cloud.journal()).entries).includes('"profile_pic":{"file"'),
      );
    },

    async watchesAVideo() {
      const product = { pk: 1, name: 'Lamp', tutorial_video_1: 'https://video.example/1' };
      await cloud.rule({ path: 'product/detail/*', status: 200, body: product });
      await press(i18n.t('app.products'));
      await press(i18n.t('accessibility.openCategory', { name: 'Lighting' }));
      await press(i18n.t('accessibility.openProduct', { name: 'One-gang switch' }));
      const find = () => screen.find(i18n.t('products.tutorials'));
      const video = await until('The video', () => {
        const found = find();
        return found?.name === 'RNCWebView' ? found : undefined;
      });
      screen.tell(video, 'topMessage', { data: 'full' });
      await wait(300);
      pressBack();
      await wait(500);
      if (!find()) throw new Error('Back leaves the page while its video fills the screen');
      screen.tell(video, 'topMessage', { data: '' });
      await wait(300);
      pressBack();
      await until('The list of products', () => !find());
    },
  };
}

/** What fills its track has a width once the slider knows its own. */
const isLaidOut = ({ props, children }: View): boolean =>
  Number(props.width) > 100 || children.some(isLaidOut);
