import type { Page } from '@playwright/test';
import { createCloudControls } from '../../e2e/cloudControls.ts';
import { askAs } from '../../e2e/session.ts';
import { furnish, onFreshPage, SEEDED_DEVICES, type Bench, type Figure } from './page.ts';
import { countRedraws, redrawsOf } from './redrawFigures.ts';

const DATAPOINTS = 256;
const HOME = 2;
const GATEWAY = 34;
const GATEWAY_TYPE = 30;

interface Channel {
  pk: number;
  index: number;
  version: number;
  data: Record<string, unknown>;
}

interface Registration {
  device: { ui_type: number; channels: Channel[]; gateway_status: Record<string, unknown> };
}

/** Lets the service speak of a gateway whose every channel holds a datapoint. */
async function fillGateway({ service }: Bench): Promise<void> {
  const path = `family/deep/${HOME}`;
  const home: { zones: { registrations: Registration[] }[] } = await askAs(
    service.url,
    'owner',
    'GET',
    path,
  );
  for (const { device } of home.zones.flatMap((zone) => zone.registrations)) {
    if (device.ui_type === GATEWAY_TYPE) fill(device);
  }
  const cloud = createCloudControls(service.control ?? '');
  await cloud.rule({ path, status: 200, body: home });
  // The gateway would tell of the datapoints that it really has.
  await cloud.device(GATEWAY, { silent: 'all' });
}

function fill(device: Registration['device']): void {
  const live = device.channels.filter(({ data }) => data.enabled === true);
  device.channels = Array.from({ length: DATAPOINTS }, (_, index) => {
    const like = live[index % live.length]!;
    const id = String(like.data.datapoint_id).slice(0, -3) + String(index).padStart(3, '0');
    const own =
      index < live.length ? {} : { datapoint_id: id, title: `${String(like.data.title)} ${index}` };
    return {
      ...like,
      pk: 100_000 + index,
      index,
      data: { ...like.data, ...own, sort_index: index },
    };
  });
  const version = Object.fromEntries(
    device.channels.map((channel) => [channel.index, channel.version]),
  );
  device.gateway_status = { enabled_channels: DATAPOINTS, version, channel_capacity: DATAPOINTS };
}

declare global {
  interface Window {
    /** Milliseconds from the tap until the tiles are on the screen. */
    opened: Promise<number>;
  }
}

/** Runs in the page, before the tap that opens the dialog. */
function awaitTiles(count: number): void {
  window.opened = new Promise((resolve) => {
    let tapped = 0;
    window.addEventListener('click', (tap) => (tapped = tap.timeStamp), true);
    const observer = new MutationObserver(() => {
      const tiles = document.querySelectorAll('[role=dialog] [role=group][aria-label*="،"]');
      if (tiles.length < count) return;
      observer.disconnect();
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - tapped)));
    });
    observer.observe(document.body, { childList: true, subtree: true });
  });
}

/** Opens the dialog of a full gateway. Answers how long the first `count` datapoints took. */
async function openGateway(bench: Bench, page: Page, count: number): Promise<number> {
  await page.addInitScript(countRedraws);
  await furnish(bench, page, SEEDED_DEVICES);
  await fillGateway(bench);
  await page.evaluate((home) => localStorage.setItem(`home_view_${home}`, '"devices"'), HOME);
  await page.goto(bench.service.url);
  const card = page.getByRole('group', { name: 'Heating plant', exact: true });
  await card.getByText('۲۵۶').first().waitFor();
  // The first check of the datapoints comes with the card.
  await page.waitForTimeout(1000);
  await page.evaluate(awaitTiles, count);
  await card.getByRole('button').first().click();
  return page.evaluate(() => window.opened);
}

const opening = (what: string, count: number): Figure => ({
  name: `Gateway of ${DATAPOINTS} datapoints until ${what}`,
  unit: 'ms',
  runs: 5,
  measure: (bench) => onFreshPage(bench, (page) => openGateway(bench, page, count)),
});

export const gatewayFigures: Figure[] = [
  opening('the first are shown', 1),
  opening('the last is drawn', DATAPOINTS),
  {
    name: `Redrawn by one changed value, ${DATAPOINTS} datapoints`,
    unit: 'components',
    runs: 1,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        const cloud = createCloudControls(bench.service.control ?? '');
        await openGateway(bench, page, DATAPOINTS);
        const channels = [{ index: 0, versionBy: 1, data: { value: 51.5 } }];
        return redrawsOf(page, () => cloud.report(GATEWAY, { channels }));
      }),
  },
];
