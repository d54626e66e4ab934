import { createFakeConnections, type FakeConnection } from '../../core/socket/fakeConnections';
import type { OpenConnection } from '../../core/socket/reconnectingSocket';

interface Lamp {
  pk: number;
  name: string;
  value: number;
  version: number;
}

interface Room {
  pk: number;
  name: string;
  lamps: Lamp[];
}

interface Home {
  pk: number;
  name: string;
  /** The panel's account belongs to it. */
  isShared: boolean;
  rooms: Room[];
  scenes: { pk: number; name: string }[];
}

/** Milliseconds that a frame is on its way. */
const DISTANCE = 40;

/**
 * For tests: homes that people change while a panel hangs on the wall, and the service between them.
 * It answers requests by `read` and commands over the lines that it accepts.
 */
export function createFakeHousehold() {
  const network = createFakeConnections();
  /** Lines that carry nothing any more, which neither end knows. */
  const silent = new Set<FakeConnection>();
  let lastPK = 0;
  const fresh = (name: string) => ({ pk: (lastPK += 1), name: `${name} ${lastPK}` });
  const newLamp = (): Lamp => ({ ...fresh('Lamp'), value: 0, version: 1 });
  const newRoom = (): Room => ({ ...fresh('Room'), lamps: [newLamp(), newLamp()] });
  const newHome = (): Home => ({
    ...fresh('Home'),
    isShared: true,
    rooms: [newRoom(), newRoom()],
    scenes: [fresh('Scene'), fresh('Scene')],
  });

  const household = {
    homes: [newHome(), newHome(), newHome()],
    /** The scenes that were run, in their order. */
    launched: [] as number[],
    /** The service neither answers nor takes a line. */
    isAway: false,
    newLamp,
    newRoom,
    newScene: () => fresh('Scene'),
    lamps: () => household.homes.flatMap(({ rooms }) => rooms.flatMap(({ lamps }) => lamps)),
    line: () => network.all.findLast(({ alive }) => alive),
    read,
    open,
    set,
    /** The line dies without a word. */
    silence() {
      const line = household.line();
      if (line) silent.add(line);
    },
  };

  const recordOf = ({ pk, name, value, version }: Lamp) => ({
    pk,
    name,
    device: {
      pk,
      device_id: `lamp-${pk}`,
      ui_type: 1,
      is_online: true,
      channels: [{ index: 0, version, data: { value } }],
    },
  });

  function read(path: string): unknown {
    const shared = household.homes.filter(({ isShared }) => isShared);
    if (path === 'family/list') return shared.map(({ pk, name }) => ({ pk, name }));
    if (path === 'user/status') return {};
    const home = shared.find(({ pk }) => pk === Number(/\d+$/.exec(path)?.[0]));
    if (!home) return null;
    const zones = home.rooms.map(({ pk, name, lamps }) => ({
      pk,
      name,
      registrations: lamps.map(recordOf),
    }));
    if (path.startsWith('family/deep')) return { pk: home.pk, name: home.name, zones };
    if (path.startsWith('zone/list'))
      return zones.map(({ pk }) => ({ pk, permission: { level: 2 } }));
    return path.startsWith('v1/scene/list') ? home.scenes : null;
  }

  function lampOf(pk: number): Lamp | undefined {
    for (const { rooms } of household.homes) {
      for (const { lamps } of rooms) {
        const lamp = lamps.find((known) => known.pk === pk);
        if (lamp) return lamp;
      }
    }
    return undefined;
  }

  /** Tells of a lamp over each line that still carries something. */
  function tell(lamp: Lamp, lines = network.all): void {
    const frame = JSON.stringify({ command: 'new_state', registration: recordOf(lamp) });
    const open = lines.filter((line) => line.alive && !silent.has(line));
    open.forEach((line) => setTimeout(() => line.alive && line.events.onMessage(frame), DISTANCE));
  }

  function set(lamp: Lamp | undefined, value: number): void {
    if (!lamp) return;
    Object.assign(lamp, { value, version: lamp.version + 1 });
    tell(lamp);
  }

  function heed(line: FakeConnection, text: string): void {
    if (silent.has(line) || household.isAway) return;
    const { command, pk, data } = JSON.parse(text);
    const lamp = lampOf(pk);
    if (lamp && command === 'get_state') tell(lamp, [line]);
    if (lamp && command === 'update_state') set(lamp, data.value);
    if (command === 'launch_scene') household.launched.push(pk);
  }

  function open(...asked: Parameters<OpenConnection>): ReturnType<OpenConnection> {
    const connection = network.open(...asked);
    const line = network.all.at(-1);
    if (!line) return connection;
    setTimeout(() => {
      if (!line.alive) return;
      if (household.isAway) line.end(1006);
      else line.accept();
    }, DISTANCE);
    return {
      ...connection,
      send(text) {
        connection.send(text);
        setTimeout(() => heed(line, text), DISTANCE);
      },
    };
  }

  return household;
}
