import type { Page } from '@playwright/test';
import { surface } from './deviceCards.ts';
import { moveToWorkshop } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

/**
 * Texts that end in an ellipsis or beyond the screen, words that are broken in their middle, and inputs
 * that show only a few letters. What people can bring in by scrolling sideways is not cut off.
 */
const findCutOff = (page: Page) =>
  page.evaluate(() => {
    const scrollsSideways = (element: Element | null): boolean =>
      element !== null &&
      (getComputedStyle(element).overflowX === 'auto' || scrollsSideways(element.parentElement));
    /** No line has room for a name without a blank: that one may break. */
    const longest = 24;
    const isBroken = (text: Node) =>
      [...(text.textContent ?? '').matchAll(/[\p{L}\p{M}]+/gu)].some(({ index, 0: word }) => {
        const range = document.createRange();
        range.setStart(text, index);
        range.setEnd(text, index + word.length);
        const [first, ...others] = range.getClientRects();
        return word.length < longest && others.some(({ top }) => first && top >= first.bottom - 4);
      });
    const found: string[] = [];
    for (const element of document.querySelectorAll<HTMLElement>('[dir], input')) {
      if (element.closest('[inert]')) continue;
      const { left, right, width } = element.getBoundingClientRect();
      const isInput = element instanceof HTMLInputElement;
      const isCut = isInput
        ? width < 85
        : getComputedStyle(element).overflow !== 'visible' &&
          (element.scrollWidth > element.clientWidth + 1 ||
            element.scrollHeight > element.clientHeight + 2);
      const isOutside = left < -1 || right > innerWidth + 1;
      const texts = [...element.childNodes].filter((node) => node instanceof Text);
      if (isCut || texts.some(isBroken) || (isOutside && !scrollsSideways(element.parentElement))) {
        found.push(element.textContent || element.getAttribute('aria-label') || element.tagName);
      }
    }
    return found;
  });

test.describe('in a page zoomed to 200 %', () => {
  // The same screen has half as many points.
  test.use({ viewport: { width: 195, height: 422 }, deviceScaleFactor: 2 });

  for (const language of ['fa', 'en'] as const) {
    test.describe(`in ${language}`, () => {
      test.use({ language });

      for (const address of ['login', 'sign-up', 'recover-password']) {
        test(`nothing is cut off on /${address}`, async ({ page, text }) => {
          await page.goto(`/${address}`);
          const phoneNumber = page.getByRole('textbox', { name: text('form.phoneNumber') });
          await phoneNumber.fill('7700900101');
          expect(await findCutOff(page)).toEqual([]);

          const country = page.getByRole('button', { name: text('auth.selectCountry') });
          await country.click();
          await expect(page.getByRole('radio', { name: 'United Kingdom' })).toBeInViewport({
            ratio: 1,
          });
          expect(await findCutOff(page)).toEqual([]);
          await page.getByRole('radio', { name: 'Iran' }).click();
          await expect(country).toContainText('+98');
        });
      }

      test('the home shows whole names', async ({ page, signIn, text }) => {
        await signIn();
        await page.getByRole('tab', { name: text('home.viewZones') }).click();
        await expect(page.getByRole('listitem').first()).toBeVisible();
        expect(await findCutOff(page)).toEqual([]);
        await page.getByRole('tab', { name: text('home.viewDevices') }).click();
        await expect(page.getByText(named('Floor lamp'))).toBeVisible();
        expect(await findCutOff(page)).toEqual([]);
      });
    });
  }

  for (const language of ['fa', 'en'] as const) {
    test.describe(`with homes in ${language}`, () => {
      test.use({ language, ownHomes: true });

      test('names stay whole, however long', async ({ page, signIn, elsewhere, text }) => {
        const home = new FormData();
        home.set('name', 'Sommer'.repeat(13));
        home.set('family_pic', '');
        await elsewhere('owner', 'POST', 'family/0', home);
        await signIn();
        await page.getByRole('button', { name: named('Lake House') }).click();
        await expect(page.getByRole('radio')).toHaveCount(3);
        expect(await findCutOff(page)).toEqual([]);
        for (const address of ['FamilySettings?familyPK=1', 'account', 'products']) {
          await page.goto(`/${address}`);
          await expect(page.getByRole('main').getByRole('button').nth(3)).toBeVisible();
          await expect.poll(() => findCutOff(page)).toEqual([]);
        }
        // The end of a list comes out from under the microphone, which has no place in the bar.
        await page.goto('/');
        const create = page.getByRole('button', { name: text('home.zoneCreate') });
        await create.scrollIntoViewIfNeeded();
        await page.mouse.move(100, 200);
        await page.mouse.wheel(0, 5000);
        await create.click();
        await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
      });
    });
  }

  test('a scene has room for its words, in the list and in its parts', async ({
    page,
    signIn,
    text,
    picture,
  }) => {
    await signIn();
    await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
    const scene = page.getByRole('group', { name: 'Good evening', exact: true });
    await expect(scene).toBeVisible();
    expect(await findCutOff(page)).toEqual([]);
    await scene.getByRole('button', { name: text('scenes.itemMenuTitle') }).click();
    await page.getByRole('menuitem', { name: text('scenes.itemMenuEdit') }).click();
    const lamp = page.getByRole('button', { name: /^Floor lamp/ });
    await expect(lamp).toBeVisible();
    await picture('scene-large-text');
    expect(await findCutOff(page)).toEqual([]);
    // Three lines of words, and not one letter below the other.
    expect((await lamp.boundingBox())?.height).toBeLessThan(140);

    await page.getByRole('button', { name: text('sceneBuilder.addTrigger') }).click();
    await page.getByRole('menuitem', { name: text('sceneBuilder.kindDeviceState') }).click();
    await page.getByRole('menuitem', { name: /Wall lights/ }).click();
    await expect(page.getByRole('button', { name: text('public.accept') })).toBeVisible();
    expect(await findCutOff(page)).toEqual([]);
  });

  test('the way to a new device shows whole words, and whole names of networks', async ({
    page,
    signIn,
    text,
  }) => {
    await signIn();
    await page.goto('/ProductDetail?productPK=2');
    await expect(page.getByRole('tab', { name: text('products.tutorials') })).toBeVisible();
    expect(await findCutOff(page)).toEqual([]);
    await page.getByRole('button', { name: text('products.addDevice') }).click();
    await page.getByRole('button', { name: text('products.blinkingAndAccept') }).click();
    await page.getByRole('button', { name: text('products.selectNetworkPrompt') }).click();
    const network = page.getByRole('radio', { name: 'Harbour View' });
    await expect(network).toBeVisible();
    expect(await findCutOff(page)).toEqual([]);
    await network.click();
    await expect(network).toBeHidden();
    expect(await findCutOff(page)).toEqual([]);
  });

  test('why a sign-in failed comes into sight', async ({ page, text }) => {
    await page.goto('/login');
    await page.getByRole('textbox', { name: text('form.phoneNumber') }).fill('7700900101');
    await page.getByRole('textbox', { name: text('form.password') }).fill('wrong-pass');
    await page.getByRole('button', { name: text('auth.signIn') }).click();
    await expect(page.getByRole('alert')).toBeInViewport({ ratio: 1 });
  });
});

test.describe('with Persian words', () => {
  test.use({ language: 'fa', ownHomes: true });

  for (const width of [360, 195]) {
    test(`a boiler and a remote keep theirs whole in ${width} points`, async ({
      page,
      signIn,
      text,
    }) => {
      await page.setViewportSize({ width, height: 780 });
      await signIn();
      const devices = page.getByRole('tab', { name: text('home.viewDevices'), exact: true });
      await devices.click();
      await page.getByRole('button', { name: text('home.filterClimate') }).click();
      await surface(page, 'Boiler').press('Enter');
      await expect(page.getByRole('dialog', { name: named('Boiler') })).toBeVisible();
      expect(await findCutOff(page)).toEqual([]);
      await page.keyboard.press('Escape');
      await moveToWorkshop(page);
      await devices.click();
      await surface(page, 'Air conditioner remote').press('Enter');
      const remote = page.getByRole('dialog', { name: named('Air conditioner remote') });
      await expect(remote).toBeVisible();
      expect(await findCutOff(page)).toEqual([]);
    });
  }
});

test.describe('on a phone on its side', () => {
  test.use({ viewport: { width: 844, height: 390 } });

  test('the header makes room for the devices', async ({ page, signIn, text }) => {
    await signIn();
    const views = page.getByRole('tab', { name: text('home.viewDevices') });
    await views.click();
    await expect(page.getByText(named('Floor lamp'))).toBeVisible();
    await page.mouse.move(400, 250);
    await page.mouse.wheel(0, 250);
    await expect(views).not.toBeInViewport();
    await page.mouse.wheel(0, -250);
    await page.getByRole('button', { name: text('home.filterClimate') }).click();
    await expect(page.getByText(named('Floor lamp'))).toBeHidden();
    await expect(page.getByText(named('Kitchen cooler'))).toBeVisible();
  });

  test('the lower end of the plan comes out from under the tab bar', async ({
    page,
    signIn,
    text,
    picture,
  }) => {
    await signIn();
    await page.getByRole('tab', { name: text('home.viewFloorPlan') }).click();
    const boiler = page.getByRole('button', { name: named('Boiler') });
    await expect(boiler).toBeVisible();
    await page.mouse.move(600, 250);
    await page.mouse.down();
    await page.mouse.move(600, 10, { steps: 5 });
    await page.mouse.up();
    await picture('floor-plan-on-its-side');
    // The lower edge of the picture is that of the plan, some way below the last device.
    const plan = await page.locator('img[src*="plan"]').last().boundingBox();
    const bar = await page.getByRole('tab', { name: text('app.home'), exact: true }).boundingBox();
    expect((plan?.y ?? NaN) + (plan?.height ?? NaN)).toBeLessThanOrEqual(bar?.y ?? NaN);
  });
});
