import '../appImports.ts';

const { parsePreciseJson } = await import('../../src/core/model/preciseJson.ts');
const { createLiveHome } = await import('../../src/core/family/liveHome.ts');

const DEVICES = 500;
/** More channels than a home has, until the reply weighs 2 MB. */
const CHANNELS_IN_REPLY = 22_000;

const channel = (index: number) => ({
  pk: 10_000 + index,
  index,
  name: `Lamp ${index}`,
  version: 8,
  data: { value: index % 2 },
});

const lamp = (pk: number) => ({
  pk,
  name: `Lamp ${pk}`,
  permission: { edit: true, update: true },
  device: {
    pk: 1000 + pk,
    device_id: `lamp-${pk}`,
    ui_type: 2,
    settings: { lock: 0, networkled: 1, backlight: 50, localapi: 1 },
    channels: [channel(0), channel(1)],
  },
});

const home = {
  pk: 1,
  name: 'Home',
  zones: Array.from({ length: 10 }, (_, zone) => ({
    pk: zone,
    name: `Room ${zone}`,
    registrations: Array.from({ length: DEVICES / 10 }, (_, lampIndex) =>
      lamp(zone * 100 + lampIndex),
    ),
  })),
};

const live = createLiveHome();
live.takeHome(home, live.moment());
live.show({ isShown: true, isConfirmed: true });
let version = 9;
const report = () => {
  version += 1;
  const channels = [{ ...channel(1), version, data: { value: version % 2 } }];
  return { pk: 905, device: { pk: 1905, channels } };
};

const reply = JSON.stringify(
  Array.from({ length: CHANNELS_IN_REPLY }, (_, index) => channel(index)),
)
  // Versions beyond what JSON.parse can read exactly: the slow way through.
  .replaceAll('"version":8', '"version":9007199254740993');

/** Milliseconds for one call, over enough of them to be measured. */
function timeOf(work: () => unknown, calls: number): number {
  const began = performance.now();
  for (let call = 0; call < calls; call += 1) work();
  return (performance.now() - began) / calls;
}

const microseconds = (work: () => unknown) => async () => timeOf(work, 200) * 1000;
const milliseconds = (work: () => unknown) => async () => timeOf(work, 1);

/** What the core does with every report and reply, each beside the least that it could cost. */
export const coreFigures = [
  {
    name: `A report into a home of ${DEVICES} devices`,
    unit: 'µs' as const,
    runs: 25,
    measure: microseconds(() => live.takeReport(report())),
  },
  {
    name: `Reading that home again, unchanged`,
    unit: 'µs' as const,
    runs: 25,
    measure: microseconds(() => live.takeHome(home, live.moment())),
  },
  {
    name: '  a plain copy of that home',
    unit: 'µs' as const,
    runs: 25,
    measure: microseconds(() => structuredClone(home)),
  },
  {
    name: 'Reading a reply of 2 MB exactly',
    unit: 'ms' as const,
    runs: 25,
    measure: milliseconds(() => parsePreciseJson(reply)),
  },
  {
    name: '  plain JSON.parse, which rounds',
    unit: 'ms' as const,
    runs: 25,
    measure: milliseconds(() => JSON.parse(reply)),
  },
];
