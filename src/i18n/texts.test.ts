import { describe, expect, it } from 'vitest';
import { en } from './texts/en';
import { fa } from './texts/fa';
import { panelTexts } from './texts/panel';

type Table = { readonly [name: string]: string | boolean | Table };

function textsOf(table: Table, path = ''): [key: string, text: string][] {
  return Object.entries(table).flatMap(([name, value]): [string, string][] => {
    if (typeof value === 'boolean') return [];
    if (typeof value === 'string') return [[path + name, value]];
    return textsOf(value, `${path}${name}.`);
  });
}

const english = new Map(textsOf(en));
const persian = new Map(textsOf(fa));
for (const [key, [inEnglish, inPersian]] of Object.entries(panelTexts)) {
  english.set(`panel.${key}`, inEnglish);
  persian.set(`panel.${key}`, inPersian);
}

const parametersOf = (text: string | undefined) => text?.match(/%\{\w+\}/g)?.toSorted() ?? [];

/** The texts, as "key: text", in which the pattern is found. */
const textsWith = (texts: Map<string, string>, pattern: RegExp) =>
  [...texts].filter(([, text]) => pattern.test(text)).map(([key, text]) => `${key}: ${text}`);

describe('both tables', () => {
  it('take the same parameters', () => {
    for (const [key, text] of english) {
      expect([key, parametersOf(persian.get(key))]).toEqual([key, parametersOf(text)]);
    }
  });

  it('leave no text empty but the end of the English agreement sentence', () => {
    expect(textsWith(english, /^\s*$/)).toEqual(['auth.agreementOf: ']);
    expect(textsWith(persian, /^\s*$/)).toEqual([]);
  });

  it('end in a blank only where something is appended', () => {
    for (const texts of [english, persian]) {
      const keys = [...texts].filter(([, text]) => text !== text.trim()).map(([key]) => key);
      expect(keys.toSorted()).toEqual(['app.version', 'soravel.numberSeparator']);
    }
  });

  it.each([
    'home.deviceCountOne',
    'home.registration.about.warrantyMonthsLeftOne',
    'products.categoriesCountOne',
    'products.productsCountOne',
    'calendar.nextInMinute',
    'calendar.nextInHour',
    'calendar.nextInDay',
  ])('%s names the one thing itself', (key) => {
    expect(english.get(key)).toMatch(/^[^%]*\b1\b[^%]*$/);
    expect(persian.get(key)).toMatch(/^[^%]*۱[^%]*$/);
  });
});

const DOORBELL_FIELDS =
  'free_brightness welcome_brightness trigger_brightness trigger_distance_mm welcome_distance_mm';
const SETTINGS_FEEDBACK =
  'intro readError refresh connection incomplete unknown apply reportedBrightness waiting checking reported confirmed unchanged timeout failed';
const SWITCH_SETTINGS = 'panelLock networkled pushbutton holdbutton presshold localapi lcdSleep';

/** Keys that are put together while the app runs; "*" stands for each of the words. */
const BUILT_KEYS: [pattern: string, words: string][] = [
  ['auth.session.*', 'expired storageFailed invalidLogin cleanupFailed'],
  ['calendar.month.*', '1 2 3 4 5 6 7 8 9 10 11 12'],
  ['calendar.weekday.*', 'Saturday Sunday Monday Tuesday Wednesday Thursday Friday'],
  ['calendar.weekdayShort.*', 'Saturday Sunday Monday Tuesday Wednesday Thursday Friday'],
  ['doorbell.*', DOORBELL_FIELDS],
  ['doorbell.*Hint', DOORBELL_FIELDS],
  ['doorbell.mode_*', 'free welcome trigger'],
  ['doorbell.result_*', 'success rejected timeout connection invalid'],
  ['doorbell.sceneEvent_*', 'free welcome trigger'],
  ['doorbell.validation_*', 'brightness_range distance_range threshold_gap'],
  [
    'home.mockDeviceTypes.*',
    'plug switch1 switch2 switch3 switch4 cooler thermostat curtain taviroPlug rgbStrip slm irRemote wcSwitch singleDimmer dualDimmer bridge svCurtain dvCurtain ambrelCurtain relayBox shCurtain dhCurtain rfRemote boiler wcCurtain hotel dryer quenda soravel doorbell modbus',
  ],
  [
    'home.registration.about.*',
    'family zone signalPower part_number numberOfChannels version id macAddress warantyStertDate warantyEndDate sectionLocation sectionWarranty sectionNetwork sectionHardware sectionIdentifiers inWarranty warrantyMonthsLeft outOfWarranty',
  ],
  ['home.settings.*', SWITCH_SETTINGS],
  ['home.settings.*OnDescription', `${SWITCH_SETTINGS} combinedHoldbutton`],
  ['home.settings.*OffDescription', `${SWITCH_SETTINGS} combinedHoldbutton`],
  ['home.settings.feedback.*', SETTINGS_FEEDBACK],
  ['home.update.*', 'currentVersion latestVersion updateChanges updateNotes updateWarnings'],
  [
    'modbusGateway.*',
    'syncConnection syncChecking malformedState syncTimeout syncPermission syncIdentity disabledDeviceOffline syncIncomplete syncIncompatible syncChanged syncUnsupported syncDuplicateIdentity syncFailed syncInventory syncCloud disabledTransport disabledLocked disabledOffline disabledUnavailable disabledQuality disabledPending disabledReadOnly',
  ],
  [
    'modbusGateway.operation_*',
    'sending accepted pending verified failed unknown timeout connection cancelled invalid',
  ],
  ['modbusGateway.quality_*', 'good stale error unavailable'],
  [
    'modbusGateway.settings.*',
    `${SETTINGS_FEEDBACK} lock lockHint networkled networkledHint backlight backlightHint`,
  ],
  ['modbusGateway.trigger_*', 'button command pulse'],
  ['music.*', 'playing paused loadingTrack pausedForVoice playbackError'],
  ['scenes.*', 'triggerOnce daily weekly monthly yearly'],
  ['scenes.trigger*Desc', 'Once Daily Weekly Monthly Yearly'],
  ['soravel.*', 'up stop down'],
  ['soravel.badge_*', 'empty partial complete'],
  ['soravel.filter_*', 'all empty partial complete'],
  [
    'soravel.status_*',
    'pending learning sending success partial_success timeout failed busy not_learned cancelled client_timeout invalid_state',
  ],
  [
    'triggerGuide.prop.*',
    'value brightness temp roomTemp dtemp fan mode pump power temp_water temp_radiator pressure summer_winter flame heater tap fault noise sensitivity humi voltage current powerW level fire_alarm ring_dnd ring_clean ring_laundry ring_tea ring_coffee switch_card term1_temp term2_temp',
  ],
  [
    'triggerGuide.opt.*',
    'on off open closed cool heat summer winter present absent fanOff fanAuto fanSpeed lvlOff lvl1 lvl2 lvl3',
  ],
];

it.each(BUILT_KEYS)('%s has a text for every word', (pattern, words) => {
  const keys = words.split(' ').map((word) => pattern.replace('*', word));
  expect(keys.filter((key) => !english.has(key) || !persian.has(key))).toEqual([]);
});

// Fixed texts, which people know. A new one says "home".
const SAY_FAMILY = [
  'account.qrCodeHint',
  'confirm.deleteFamily',
  'confirm.deleteFamilyTitle',
  'confirm.leaveFamily',
  'confirm.leaveFamilyTitle',
  'confirm.makeAdmin',
  'confirm.removeMember',
  'confirm.removeMemberTitle',
  'home.familyCreate',
  'home.familyPickerHint',
  'home.familySetting',
  'home.noFamiliesCTA',
  'home.noFamiliesTitle',
  'home.registration.about.family',
];

it('speaks of a home, not of a family', () => {
  const keys = [...english]
    .filter(([, text]) => /\bfamil/i.test(text.replace(/%\{\w+\}/g, '')))
    .map(([key]) => key);
  expect(keys.toSorted()).toEqual(SAY_FAMILY);
});

describe('Persian writing', () => {
  // What is left once parameters and the names of audio formats are out of the way.
  const written = new Map(
    [...persian].map(([key, text]) => [key, text.replace(/%\{\w+\}|MP3|M4A/g, '·')]),
  );

  it.each([
    ['digits', /[0-9٠-٩]/],
    ['Arabic yeh or kaf', /[يىك]/],
    ['English punctuation', /[%?,;"]/],
    ['three dots for an ellipsis', /\.\.\./],
    // Within a sentence it would jump to the left of the number: a mark in front keeps it.
    ['percent sign on the left', /(?<![\u200e۰-۹·])[۰-۹·]+٪/],
    ['stray blanks', / {2}| [،؛؟.:!»]|« |\u200c[\s.،؛:]|\s\u200c/],
  ])('has no foreign %s', (_, pattern) => {
    expect(textsWith(written, pattern)).toEqual([]);
  });

  it.each([
    ['a blank before a plural', / ها(ی|یی|یم|یتان|یشان)?(?![\p{L}\u200c])/u],
    [
      'a plural joined on',
      /(?<!\p{L})(?!تنها|انتها|نهایی)\p{L}*[بپتجچحخسشصضطعغفقکگلمنهی]ها(ی|یی)?(?!\p{L})/u,
    ],
    ['a blank after می or نمی', /(?<!\p{L})ن?می /u],
    ['a verb joined to می', /(?<!\p{L})ن?می(شو|کن|توان|باش|ده|گیر|خواه|مان|رو|رس|بین|زن|آی)/u],
    ['a blank in a comparison', / تر(ین)?(?!\p{L})/u],
    ['به روز for به‌روز', /به روز|بروزرسانی/],
    ['a blank before an ending', /ه (ای|ام|اند|ایم|اید)(?!\p{L})/u],
    [
      'a compound with a blank',
      /وای فای|گیت وی|نرم افزار|پیش فرض|(?<!\p{L})(دست کم|به (طور|موقع|صورت)) /u,
    ],
  ])('misses no half-space: %s', (_, pattern) => {
    expect(textsWith(written, pattern)).toEqual([]);
  });
});
