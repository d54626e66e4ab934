import { allowed, requireHome } from '../access.ts';
import type { Call, Route } from '../api.ts';
import { parseTime } from '../calendar.ts';
import type { Cloud } from '../cloud.ts';
import { flag, list, pkOf, record, text, whole } from '../fields.ts';
import type { Fields } from '../fields.ts';
import {
  type Action,
  type Channel,
  type Condition,
  type Home,
  type Installed,
  type Moment,
  OPERATORS,
  type Predicate,
  type Scene,
} from '../records.ts';
import { invalid } from '../replies.ts';
import { removeScene } from '../removal.ts';
import { schedule, setActive } from '../scenes.ts';
import { sceneView } from '../views.ts';

const PAGE = 10;
const MOST_TRIGGERS = 3;
const MOST_ACTIONS = 100;
const REPEATS = [1, 2, 3, 4, 5] as const;

function requireScene({ cloud, user, pk }: Call): Scene {
  const scene = cloud.world.scenes.get(pk);
  allowed(scene?.home, user, 'edit', 'This scene no longer exists.');
  return scene!;
}

function targetIn(home: Home, pk: number): { device: Installed; channel: Channel } {
  for (const { devices } of home.zones) {
    for (const device of devices) {
      const channel = device.channels.find((entry) => entry.pk === pk);
      if (channel) return { device, channel };
    }
  }
  throw invalid('The scene uses a device that is not in this home.');
}

function readMoment(cloud: Cloud, value: unknown): Moment {
  const fields = record(value, 'A moment');
  const time = text(fields, 'time');
  if (!parseTime(time)) throw invalid('The time of the scene is not valid.');
  const repeat = REPEATS[whole(fields, 'repeat', 1, 5) - 1]!;
  return { pk: cloud.world.nextPk('moment'), time, repeat };
}

function readCondition(cloud: Cloud, home: Home, value: unknown): Condition {
  const fields = record(value, 'A condition');
  const { device, channel } = targetIn(home, pkOf(fields, 'channel'));
  if (device.link === 'WEBSOCKET') throw invalid('This device cannot start a scene.');
  const condition = readPredicate(record(fields.condition, 'condition'));
  if (device.product.uiType === 30 && condition.datapoint_id === undefined) {
    throw invalid('The condition names no datapoint.');
  }
  return { pk: cloud.world.nextPk('condition'), channel: channel.pk, condition };
}

function readPredicate(fields: Fields): Predicate {
  const op = OPERATORS.find((operator) => operator === fields.op);
  const { val } = fields;
  if (!op) throw invalid('The condition compares in an unknown way.');
  const scalar =
    typeof val === 'boolean' ||
    (typeof val === 'number' && Number.isFinite(val)) ||
    typeof val === 'bigint' ||
    typeof val === 'string';
  if (!scalar) throw invalid('The condition has no value.');
  const predicate: Predicate = { key: text(fields, 'key', 1), op, val };
  if (!('datapoint_id' in fields)) return predicate;
  return {
    ...predicate,
    datapoint_id: text(fields, 'datapoint_id', 1),
    revision: whole(fields, 'revision', 1, 2 ** 32 - 1),
  };
}

function readAction(cloud: Cloud, home: Home, value: unknown): Action {
  const fields = record(value, 'An action');
  const { device, channel } = targetIn(home, pkOf(fields, 'channel'));
  if (pkOf(fields, 'registration') !== device.pk) {
    throw invalid('The action names another device than its channel.');
  }
  return {
    pk: cloud.world.nextPk('action'),
    channel: channel.pk,
    registration: device.pk,
    ...('value' in fields && { value: fields.value }),
    data: record(fields.data ?? {}, 'data'),
  };
}

type Content = Pick<Scene, 'name' | 'description' | 'moments' | 'conditions' | 'actions'>;

function checked(content: Content): Content {
  if (content.moments.length + content.conditions.length > MOST_TRIGGERS) {
    throw invalid(`A scene has at most ${MOST_TRIGGERS} triggers.`);
  }
  if (content.actions.length > MOST_ACTIONS) {
    throw invalid(`A scene has at most ${MOST_ACTIONS} actions.`);
  }
  return content;
}

/** The texts and the new parts, whose keys begin with `prefix`. */
function readContent(cloud: Cloud, home: Home, fields: Fields, prefix: '' | 'add_'): Content {
  const part = <T>(name: string, read: (value: unknown) => T) =>
    list(fields, `${prefix}${name}`).map(read);
  return {
    name: text(fields, 'name', 1, 200),
    description: text(fields, 'description', 0, 2000),
    moments: part('moments', (value) => readMoment(cloud, value)),
    conditions: part('conditions', (value) => readCondition(cloud, home, value)),
    actions: part('actions', (value) => readAction(cloud, home, value)),
  };
}

function create({ cloud, user, fields }: Call) {
  const home = requireHome(cloud, user, pkOf(fields, 'family'), 'edit');
  const active = flag(fields, 'active');
  const content = checked(readContent(cloud, home, fields, ''));
  const scene: Scene = { pk: cloud.world.nextPk('scene'), home, active, ...content };
  cloud.world.scenes.set(scene.pk, scene);
  home.scenes.push(scene);
  schedule(cloud, scene);
  return sceneView(scene);
}

function update(call: Call) {
  const { cloud, fields } = call;
  const scene = requireScene(call);
  const active = flag(fields, 'active');
  const added = readContent(cloud, scene.home, fields, 'add_');
  const rest = <T extends { pk: number }>(name: string, items: readonly T[]) => {
    const gone = list(fields, `delete_${name}`);
    if (gone.some((pk) => !items.some((item) => item.pk === pk))) {
      throw invalid('The scene has changed in the meantime.');
    }
    return items.filter(({ pk }) => !gone.includes(pk));
  };
  const content = checked({
    ...added,
    moments: [...rest('moments', scene.moments), ...added.moments],
    conditions: [...rest('conditions', scene.conditions), ...added.conditions],
    actions: [...rest('actions', scene.actions), ...added.actions],
  });
  Object.assign(scene, content);
  setActive(cloud, scene, active);
  return sceneView(scene);
}

function page({ cloud, user, pk, query, origin }: Call) {
  const { scenes } = requireHome(cloud, user, pk, 'edit');
  const number = Number(query.get('page') ?? 1);
  if (!Number.isInteger(number) || number < 1) throw invalid('There is no such page.');
  const more = scenes.length > number * PAGE;
  const list = `${origin}/backend/main_app/api/v1/scene/list/${pk}`;
  return {
    results: scenes.slice((number - 1) * PAGE, number * PAGE).map(sceneView),
    next: more ? `${list}?page=${number + 1}` : null,
  };
}

export const SCENE_ROUTES: readonly Route[] = [
  { method: 'GET', path: 'v1/scene/list/#', answer: page },
  { method: 'POST', path: 'v1/scene/create', answer: create },
  { method: 'PUT', path: 'v1/scene/#/update', answer: update },
  {
    method: 'POST',
    path: 'v1/scene/#/toggle',
    answer(call) {
      const scene = requireScene(call);
      setActive(call.cloud, scene, flag(call.fields, 'active'));
      return sceneView(scene);
    },
  },
  {
    method: 'DELETE',
    path: 'scene/#',
    answer: (call) => removeScene(call.cloud.world, requireScene(call)),
  },
];
