import { expect, test } from 'vitest';
import { MEMBER, OWNER, ask, control, openCloud, openLine, part, signIn } from './testClient.ts';

const cloud = await openCloud();

/** Repeats itself for the same seed. */
function randomBelow(seed: number) {
  let state = seed;
  return (limit: number) => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return Math.floor((state / 2 ** 31) * limit);
  };
}

/** The versions in a report or a stored registration, by channel pk. */
function versionsIn(registration: unknown): [number, bigint][] {
  const channels = part(registration, 'device', 'channels');
  return (Array.isArray(channels) ? channels : []).map((channel) => [
    Number(part(channel, 'pk')),
    BigInt(String(part(channel, 'version'))),
  ]);
}

test('versions never fall, on any socket and between socket and REST', async () => {
  const seed = Date.now() % 100_000;
  const random = randomBelow(seed);
  const tokens = [
    await signIn(cloud, OWNER),
    await signIn(cloud, OWNER),
    await signIn(cloud, MEMBER),
  ];
  const lines = await Promise.all(tokens.map((token) => openLine(cloud, token)));
  // The two-gang switch counts beyond what a double holds.
  const devices = [1, 2, 3, 5, 14];

  for (let round = 0; round < 40; round++) {
    for (const line of lines) {
      for (let turn = random(6); turn > 0; turn--) {
        const pk = devices[random(devices.length)];
        const command = random(4) === 0 ? 'get_state' : 'update_state';
        line.send({ command, pk, index: random(3), data: { value: random(2), fan: random(5) } });
      }
    }
    if (random(3) === 0) await control(cloud, 'POST', '/clock', { advanceMs: random(20_000) });
    if (random(2) === 0) {
      const pk = devices[random(devices.length)];
      const patch = { 0: pk === 14 ? { temp: random(30) } : { value: random(2) } };
      await control(cloud, 'PATCH', `/devices/${pk}`, { data: patch });
    }
  }
  // This answer comes after everything that went before it.
  for (const line of lines) line.send({ command: 'get_state', pk: 6 });

  const highest = new Map<number, bigint>();
  for (const [at, line] of lines.entries()) {
    const seen = new Map<number, bigint>();
    for (let pk: unknown; pk !== 6;) {
      const registration = part(await line.next('new_state'), 'registration');
      pk = part(registration, 'pk');
      for (const [channel, version] of versionsIn(registration)) {
        const before = seen.get(channel) ?? 0n;
        expect(version >= before, `seed ${seed}, line ${at}, channel ${channel}`).toBe(true);
        seen.set(channel, version);
        highest.set(
          channel,
          version > (highest.get(channel) ?? 0n) ? version : highest.get(channel)!,
        );
      }
    }
  }
  for (const pk of devices) {
    const { body } = await ask(cloud, 'GET', `registration/${pk}`, { token: tokens[0] });
    for (const [channel, version] of versionsIn(body)) {
      expect(version >= (highest.get(channel) ?? 0n), `seed ${seed}, channel ${channel}`).toBe(
        true,
      );
    }
  }
  expect(highest.get(200)).toBeGreaterThan(9007199254740993n);
});

test('everyone who may see the device hears of a command, the sender included', async () => {
  await control(cloud, 'POST', '/reset');
  const owner = await openLine(cloud, await signIn(cloud, OWNER));
  const member = await openLine(cloud, await signIn(cloud, MEMBER));
  member.send({ command: 'update_state', pk: 1, index: 0, data: { value: 1 } });
  const report = await member.next('new_state');
  expect(report).toEqual(await owner.next('new_state'));
  expect(Object.keys(part(report, 'registration') ?? {})).toEqual(['pk', 'device']);
});
