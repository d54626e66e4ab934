import { readFileSync } from 'node:fs';
import { stripTypeScriptTypes } from 'node:module';
import type { Page } from '@playwright/test';

export const people = {
  owner: { phone_number: '7700900101', password: 'owner-pass' },
  member: { phone_number: '7700900102', password: 'member-pass' },
};
export type Person = keyof typeof people;

/** Signs someone in behind the app's back, so that it opens on the home screen. */
export async function signIn(page: Page, url: string, who: Person): Promise<void> {
  await keepSecrets(page, url, { authToken: await tokenOf(url, who) });
}

async function tokenOf(url: string, who: Person): Promise<string> {
  const { token }: { token: string } = await ask(url, 'POST', 'user/login', {
    ...people[who],
    country: 1,
    app_id: `journey-${who}`,
    device_name: 'Journey',
    app_version: 5.76,
    platform: 'web',
  });
  return token;
}

/** What someone does on another phone meanwhile. Forms are sent as such. */
export async function askAs(url: string, who: Person, method: string, path: string, body?: object) {
  const token = await tokenOf(url, who);
  const answer = await ask(url, method, path, body, token);
  await ask(url, 'POST', 'user/logout', { token });
  return answer;
}

async function ask(url: string, method: string, path: string, body?: object, token?: string) {
  const isForm = body instanceof FormData;
  const response = await fetch(`${url}/backend/main_app/api/${path}`, {
    method,
    headers: {
      ...(token && { Authorization: `Token ${token}` }),
      ...(body && !isForm && { 'Content-Type': 'application/json' }),
    },
    body: isForm ? body : body && JSON.stringify(body),
  });
  if (!response.ok)
    throw new Error(`${method} ${path}: ${response.status} ${await response.text()}`);
  return response.json();
}

const secureStore = stripTypeScriptTypes(
  readFileSync(new URL('../src/platform/secureStore.web.ts', import.meta.url), 'utf8'),
);

/** Writes into the app's own secure store before the app starts, with the app's own code. */
export async function keepSecrets(
  page: Page,
  url: string,
  secrets: Record<string, string>,
): Promise<void> {
  // Any page of the same origin will do; this one starts nothing.
  const place = `${url}/health`;
  if (page.url() !== place) await page.goto(place);
  await page.evaluate(
    async ([code, values]) => {
      const store: { writeSecret: (name: string, value: string) => Promise<void> } = await import(
        `data:text/javascript,${encodeURIComponent(code)}`
      );
      for (const [name, value] of Object.entries(values)) {
        await store.writeSecret(name, JSON.stringify(value));
      }
    },
    [secureStore, secrets] as const,
  );
}
