import type { Page } from '@playwright/test';
import { createCloudControls } from '../../e2e/cloudControls.ts';
import { people } from '../../e2e/session.ts';
import { furnish, onFreshPage, type Bench, type Figure } from './page.ts';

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
export async function fillGateway({ service }: Bench): Promise<void> {
  const api = `${service.url}/backend/main_app/api/`;
  const json = { 'Content-Type': 'application/json' };
  const session = { country: 1, app_id: 'bench', device_name: 'Bench', app_version: 5.76 };
  const body = JSON.stringify({ ...people.owner, ...session, platform: 'web' });
  const login = await fetch(`${api}user/login`, { method: 'POST', headers: json, body });
  const { token }: { token: string } = await login.json();
  const headers = { Authorization: `Token ${token}` };
  const home: { zones: { registrations: Registration[] }[] } = await (
    await fetch(`${api}family/deep/${HOME}`, { headers })
  ).json();
  for (const { device } of home.zones.flatMap((zone) => zone.registrations)) {
    if (device.ui_type === GATEWAY_TYPE) fill(device);
  }
  const cloud = createCloudControls(service.control ?? '');
  await cloud.rule({ path: `family/deep/${HOME}`, status: 200, body: home });
  // It would speak of the datapoints that it really has.
  await cloud.device(GATEWAY, { silent: 'all' });
}

function fill(device: Registration['device']): void {
  const live = device.channels.filter(({ data }) => data.enabled === true);
  device.channels = Array.from({ length: DATAPOINTS }, (_, index) => {
    const like = live[index % live.length]!;
    const id = String(like.data.datapoint_id).slice(0, -3) + String(index).padStart(3, '0');
    const own = index < live.length ? {} : { datapoint_id: id, title: `${String(like.data.title)} ${index}` };
    return { ...like, pk: 100_000 + index, index, data: { ...like.data, ...own, sort_index: index } };
  });
  const version = Object.fromEntries(device.channels.map((channel) => [channel.index, channel.version]));
  device.gateway_status = { enabled_channels: DATAPOINTS, version, channel_capacity: DATAPOINTS };
}

const tilesOf = (page: Page) => page.getByRole('dialog').getByRole('group', { name: /,/ });

/** A plant room with a full gateway on the screen. */
async function openHome(bench: Bench, page: Page): Promise<void> {
  await furnish(bench, page, 9);
  await fillGateway(bench);
  await page.evaluate((home) => localStorage.setItem(`home_view_${home}`, '"devices"'), HOME);
  await page.goto(bench.service.url);
  await page.getByRole('group', { name: 'Heating plant', exact: true }).waitFor();
}

async function openGateway(page: Page): Promise<void> {
  const card = page.getByRole('group', { name: 'Heating plant', exact: true });
  await card.getByRole('button', { name: 'Heating plant', exact: true }).click();
}

export const gatewayFigures: Figure[] = [];
