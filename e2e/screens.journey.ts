import { type RouteName, type RouteParams, routes } from '../src/core/routes.ts';
import { en } from '../src/i18n/texts/en.ts';
import { expect, test } from './journey.ts';

const device = { registrationPK: 1 };
/** The parameters of screens that need some. */
const PARAMS: { [Name in RouteName]?: Name extends keyof RouteParams ? RouteParams[Name] : never } =
  {
    FamilySettings: { familyPK: 1 },
    AccessManagement: { familyPK: 1, memberPK: 1001, edit: true },
    ZoneEdit: { zonePK: 1 },
    ZoneDetail: { zonePK: 1 },
    RegistrationDetail: device,
    RegistrationEdit: device,
    RegistrationAbout: device,
    RegistrationUpdate: device,
    RegistrationSettings: device,
    SceneBuilder: { scenePK: null },
    ProductList: { categoryPK: 1 },
    ProductDetail: { productPK: 1 },
    ProductSetup: { productPK: 1, familyPK: 1 },
  };
/** They have addresses of their own, or none yet. */
const ELSEWHERE: readonly string[] = [
  routes.WELCOME,
  routes.LOGIN,
  routes.SIGNUP,
  routes.PRIVACY,
  routes.PASSWORD_RECOVER,
  routes.TABS,
  routes.HOME,
  routes.SCENES,
  routes.ACCOUNT,
  routes.PRODUCTS,
  routes.CAMERA,
  routes.CAMERA_EDIT,
  routes.MUSIC,
];

/** A text that a table lacks shows as its key, and a hole that nobody filled as itself. */
const BROKEN = new RegExp(`\\b(${Object.keys(en).join('|')})\\.[a-z]\\w+|%\\{|undefined|NaN`, 'g');

for (const language of ['fa', 'en'] as const) {
  test.describe(`in ${language}`, () => {
    test.use({ language, ownHomes: true });

    test('each screen opens by its address, has all its texts and a way back', async ({
      page,
      signIn,
      text,
    }) => {
      test.slow();
      await signIn();
      for (const name of Object.values(routes).filter((each) => !ELSEWHERE.includes(each))) {
        await test.step(name, async () => {
          const params = Object.entries(PARAMS[name] ?? {}).map(([key, value]) => [
            key,
            `${value}`,
          ]);
          const address = `/${name}?${new URLSearchParams(params)}`;
          // Goes there as the browser's own buttons would, without loading the page anew.
          await page.evaluate((place) => {
            history.pushState(null, '', place);
            dispatchEvent(new PopStateEvent('popstate'));
          }, address);
          const back = page.getByRole('button', { name: text('public.back'), exact: true });
          await expect(back).toBeVisible();
          for (const state of ['loadingTitle', 'errorTitle', 'permissionTitle'] as const) {
            await expect(page.getByText(text(`requestState.${state}`))).toHaveCount(0);
          }
          const texts = await page.evaluate(() => [
            document.body.innerText,
            ...[...document.querySelectorAll('[aria-label], [placeholder]')].map(
              (each) => each.getAttribute('aria-label') ?? each.getAttribute('placeholder'),
            ),
          ]);
          expect(texts.join('\n').match(BROKEN)).toBeNull();
          await back.click();
          await expect(
            page.getByRole('tab', { name: text('app.home'), exact: true }),
          ).toBeVisible();
        });
      }
    });
  });
}
