import type { Page } from '@playwright/test';

interface Device {
  pk: number;
  device_id: string;
  ui_type: number;
  channels: { index: number }[];
}

interface Listed {
  zones: { registrations: { device: Device }[] }[];
}

/** The `ui_type` of switches with one to four lamps. */
const SWITCHES = [1, 2, 3, 4];

/** Turns the devices of the large home into copies of all kinds in the small one, or of its switches. */
export async function fillHome(page: Page, kinds: 'all' | 'switches'): Promise<void> {
  await page.route('**/family/deep/2**', async (route) => {
    const request = route.request();
    const read = async (address: string): Promise<Listed> =>
      (await fetch(address, { headers: request.headers() })).json();
    const [home, small] = await Promise.all([
      read(request.url()),
      read(request.url().replace('/deep/2', '/deep/1')),
    ]);
    const devices = small.zones
      .flatMap(({ registrations }) => registrations.map(({ device }) => device))
      .filter(({ ui_type }) => kinds === 'all' || SWITCHES.includes(ui_type));
    const places = home.zones.flatMap(({ registrations }) => registrations);
    places.forEach((place, at) => {
      const device = devices[at % devices.length]!;
      const channels = device.channels.map((channel) => ({
        ...channel,
        pk: at * 100 + channel.index,
      }));
      place.device = { ...device, channels, pk: 10_000 + at, device_id: `copy-${at}` };
    });
    await route.fulfill({ json: home });
  });
}
