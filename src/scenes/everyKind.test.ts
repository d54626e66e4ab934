import { expect, it } from 'vitest';
import { deviceKindOf } from '../core/model/deviceKinds';
import { channelsInOrder } from '../devices/commands/channels';
import { buildDeviceCommand } from '../devices/commands/deviceCommandBuilder';
import { createMockDeviceRegistrations } from '../devices/demo/demoHome';
import { ACTION_PLANS, type ActionPlan, answered, finished } from './editors/output/actionPlans';
import { triggerPropertiesFor } from './model/triggerProperties';

const devices = createMockDeviceRegistrations().map((registration) => ({
  registration,
  kind: deviceKindOf(registration).name,
  channels: channelsInOrder(registration),
}));

/** Scenes wait for nothing of the first three, and for events of the others. */
const WITHOUT_READINGS = ['bridge', 'rfRemote', 'soravel', 'doorbell', 'modbus'];
const watched = devices.filter(({ kind }) => !WITHOUT_READINGS.includes(kind));

it.each(watched)('a "$kind" reports all that a scene can wait for', ({ kind, channels }) => {
  for (const { index, data } of channels) {
    const keys = triggerPropertiesFor(kind, index).map(({ key }) => key);
    expect(Object.keys(data)).toEqual(expect.arrayContaining(keys));
  }
});

const plans: [kind: string, plan: ActionPlan][] = Object.entries(ACTION_PLANS);

it.each(plans)('a "%s" takes every answer that its form in a scene offers', (name, plan) => {
  const choice = plan.start(null);
  for (const { registration, channels } of devices.filter(({ kind }) => kind === name)) {
    for (const channel of channels) {
      for (const question of plan.questions(choice, channel)) {
        const { field } = question;
        const offered = question.ask === 'choice' ? question.options.map(({ value }) => value) : [];
        for (const answer of offered) {
          const { value, data } = finished(plan, answered(choice, field, answer));
          // Kinds that report no value are told by the rest alone.
          const patch = 'value' in channel.data ? { ...data, value } : data;
          const command = buildDeviceCommand(registration, channel, patch);
          expect([patch, command.ok]).toEqual([patch, true]);
        }
      }
    }
  }
});
