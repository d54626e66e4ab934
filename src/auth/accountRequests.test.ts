import { expect, it, vi } from 'vitest';
import { createApiBinding } from '../core/api/apiBinding';
import { createWrite } from '../core/api/write';
import { i18n } from '../i18n/i18n';
import { readSecret } from '../platform/__mocks__/secureStore';
import { requestLogin, requestSignup } from './accountRequests';

vi.mock('../platform/appState');
vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/network');
vi.mock('../platform/randomId');
vi.mock('../platform/reload');
vi.mock('../platform/secureStore');

const country = { pk: 1, name: 'United Kingdom', code: '+44' };
const login = createApiBinding(requestLogin);
const signup = createWrite(requestSignup, { action: 'Sign up' });
signup.watch();

it.each([
  {
    name: 'sign-in',
    binding: login,
    ask: () => login.request({ phoneNumber: '7700900101', password: 'owner-pass', country }),
  },
  {
    name: 'sign-up',
    binding: signup,
    ask: () =>
      signup.request(
        { phoneNumber: '7700900200', country, reason: 1, code: '123456' },
        { firstName: 'Sara', lastName: 'Ahmadi', password: '12345' },
      ),
  },
])('a $name without a readable installation id says that it failed', async ({ binding, ask }) => {
  const fetched = vi.spyOn(globalThis, 'fetch');
  readSecret.mockRejectedValueOnce(new Error('The keystore is locked'));
  await ask();
  expect(fetched).not.toHaveBeenCalled();
  expect(binding.getSnapshot()).toMatchObject({
    loading: false,
    errorMessage: i18n.t('error.badRequest'),
  });
});

it('a sign-in that was given up disturbs nobody, and its session is ended at the service', async () => {
  let answer = (_: Response) => {};
  const fetched = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
    .mockResolvedValue(Response.json({}));
  const asked = login.request({ phoneNumber: '7700900101', password: 'owner-pass', country });
  await vi.waitFor(() => expect(fetched).toHaveBeenCalled());
  login.cancel();
  expect(await asked).toMatchObject({ ok: false, cancelled: true });
  answer(Response.json({ token: 'unwanted' }));
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(2));
  expect(fetched.mock.lastCall).toMatchObject([
    expect.stringContaining('user/logout'),
    { headers: { Authorization: 'Token unwanted' } },
  ]);
});
