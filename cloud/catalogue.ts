export interface CatalogueProduct {
  pk: number;
  category: number;
  uiType: number;
  /** Its firmware knows only the first two steps of the set-up. */
  isOld?: true;
  description: readonly [string, string];
  tutorial: readonly [string, string];
  registration: readonly [string, string];
}

export const CATEGORIES = [
  { pk: 1, name: 'Lighting', picture: 'lighting' },
  { pk: 2, name: 'Comfort and power', picture: 'comfort' },
  { pk: 3, name: 'Security', picture: 'security' },
];

const BUTTON_GUIDE = [
  'Hold the button for five seconds, until the light blinks quickly.',
  'A device that was set up before has to be reset first: hold the button for ten seconds.',
] as const;

export const CATALOGUE: readonly CatalogueProduct[] = [
  {
    pk: 1,
    category: 2,
    uiType: 0,
    isOld: true,
    description: [
      'Makes any appliance of up to 3,500 watts smart.',
      'Switches off by itself after a time that you choose.',
    ],
    tutorial: [
      'Plug it into a socket near the router for the set-up.',
      'Afterwards it works in any room with Wi-Fi.',
    ],
    registration: BUTTON_GUIDE,
  },
  {
    pk: 2,
    category: 1,
    uiType: 1,
    description: [
      'A touch switch that fits the wall box you already have.',
      'Works by hand, from the app and in scenes.',
    ],
    tutorial: [
      'Switch the fuse off before you open the wall box.',
      'Connect the live wire to L and the lamp to L1.',
    ],
    registration: BUTTON_GUIDE,
  },
  {
    pk: 3,
    category: 2,
    uiType: 6,
    description: [
      'Keeps the room at the temperature you like.',
      'Controls a fan coil with three speeds, for heating and for cooling.',
    ],
    tutorial: [
      'Hang it at eye level, away from windows and radiators.',
      'The temperature settles half an hour after the first start.',
    ],
    registration: [
      'Touch the fan and the mode sign together until the display shows AP.',
      'The display goes back to normal after three minutes.',
    ],
  },
  {
    pk: 4,
    category: 2,
    uiType: 7,
    description: [
      'Opens and closes curtains of up to 50 kilograms, quietly.',
      'A gentle pull by hand starts it as well.',
    ],
    tutorial: [
      'Clip the motor to the end of the rail.',
      'Set the travel time in the app, so that the curtain stops where it should.',
    ],
    registration: BUTTON_GUIDE,
  },
  {
    pk: 5,
    category: 1,
    uiType: 9,
    description: [
      'Five metres of light in any colour.',
      'Can be cut every ten centimetres, at the marks.',
    ],
    tutorial: [
      'Clean the surface before you stick the strip on.',
      'Leave the controller where air reaches it.',
    ],
    registration: BUTTON_GUIDE,
  },
  {
    pk: 6,
    category: 1,
    uiType: 13,
    description: [
      'Dims LED lamps without flicker.',
      'Remembers the brightness that you used last.',
    ],
    tutorial: ['Use lamps that are marked as dimmable.', 'Together they may need up to 200 watts.'],
    registration: BUTTON_GUIDE,
  },
];
