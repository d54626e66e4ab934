import { expect, it } from 'vitest';
import { createSetupWizard, currentStep, type PhoneNetwork, stepsOf } from './setupWizard';

const home: PhoneNetwork = { ssid: 'Maple', isAllowed: true };
const stepIn = (wizard: ReturnType<typeof createSetupWizard>) => currentStep(wizard.getSnapshot());

it('begins with the name of the Wi-Fi that the phone is on, or says why it cannot', async () => {
  const answers: (() => Promise<PhoneNetwork>)[] = [
    () => Promise.reject(new Error('No network service')),
    () => Promise.resolve({ ssid: null, isAllowed: false }),
  ];
  const wizard = createSetupWizard(() => answers.shift()!(), 'Lamp-');
  await wizard.loadNetworkInfo();
  expect(wizard.getSnapshot()).toMatchObject({ ssid: null, message: 'No network service' });
  const again = wizard.loadNetworkInfo();
  expect(wizard.getSnapshot().message).toBeNull();
  await again;
  expect(wizard.getSnapshot()).toMatchObject({ ssid: '', message: null, isNameRefused: true });
});

it.each([
  ['Lamp-', 'Lamp-1a2b', ''],
  ['Lamp-', 'Maple', 'Maple'],
  ['', 'Maple', 'Maple'],
])('does not take the network of a %s device for the home: %s', async (prefix, ssid, expected) => {
  const wizard = createSetupWizard(async () => ({ ssid, isAllowed: true }), prefix);
  await wizard.loadNetworkInfo();
  expect(wizard.getSnapshot().ssid).toBe(expected);
});

it('has a step more for a device that tells how its test went', () => {
  const wizard = createSetupWizard(async () => home, 'Lamp-');
  expect(stepsOf(wizard.getSnapshot())).toHaveLength(4);
  wizard.nextStep('blink');
  // The second of two quick presses.
  wizard.nextStep('blink');
  expect(stepIn(wizard)).toBe('connect');
  wizard.learn({ moduleInfo: { mac_address: 'A0' }, firmwareType: 'mqtt' });
  wizard.nextStep('connect');
  wizard.learn({ regID: 'one', ssid: 'Maple Guest' });
  wizard.nextStep('wifi');
  expect(stepIn(wizard)).toBe('validate');

  // The Wi-Fi was refused: its name is still there.
  wizard.goToStep('wifi');
  expect(stepIn(wizard)).toBe('wifi');
  expect(wizard.getSnapshot().ssid).toBe('Maple Guest');
  wizard.nextStep('wifi');
  wizard.nextStep('validate');
  expect(stepIn(wizard)).toBe('register');
  wizard.resetStep();
  expect(stepIn(wizard)).toBe('blink');
  expect(stepsOf(wizard.getSnapshot())).toHaveLength(5);
});
