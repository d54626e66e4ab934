import { describe, expect, it } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { createSceneRecords } from '../sceneRecords';
import { createScenePaginationController } from './createScenePaginationController';
import { parseScenePage } from './scenePage';

const scenes = (...pks: unknown[]) =>
  pks.map((pk) => ({ pk, name: `Scene ${String(pk)}`, state: 1, moments: [{ pk: 1 }] }));

it.each([
  ['a bare list', scenes(1, 2), [2, null]],
  ['the last page', { results: scenes(0), next: null }, [1, null]],
  ['the last page without a link', { results: [] }, [0, null]],
  ['a link among other words', { results: [], next: 'x?size=9&page=03#top' }, [0, 3]],
  ['a link that repeats the page', { results: [], next: '?page=2' }, null],
  ['a link that skips one', { results: [], next: '?page=4' }, null],
  ['a link to something else', { results: [], next: '?pages=3' }, null],
  ['a link that is half a number', { results: [], next: '?page=3x' }, null],
  ['an empty link', { results: [], next: '' }, null],
  ['a number for a link', { results: [], next: 3 }, null],
  ['a scene without a key', scenes(1, ' '), null],
  ['a scene that is none', { results: [null] }, null],
  ['no list', { results: {} }, null],
  ['nothing', null, null],
])('reads the second page: %s', (_, body, expected) => {
  const page = parseScenePage(body, 2);
  expect(page && [page.items.length, page.nextPage]).toEqual(expected);
});

function createList() {
  const records = createSceneRecords();
  const asked: { page: number; signal?: AbortSignal; answer: (reply: ApiResponse) => void }[] = [];
  const person = { isHere: true };
  const pages = createScenePaginationController({
    requestPage: (page, { signal }) =>
      new Promise((answer) => asked.push({ page, signal, answer })),
    isInFront: () => person.isHere,
    records,
    tidyUp: () => Promise.reject(new Error('The storage is full.')),
  });
  /** Answers what was asked first, of what is still open. */
  async function answer(reply: ApiResponse | unknown[], next: number | null = null) {
    const body = { results: reply, next: next && `?page=${next}` };
    asked.shift()?.answer(Array.isArray(reply) ? { ok: true, data: body } : (reply as ApiResponse));
    await new Promise((resolve) => setTimeout(resolve));
  }
  return { pages, records, asked, person, answer };
}

const failure = (status: number): ApiResponse => ({
  ok: false,
  status,
  problem: 'SERVER_ERROR',
  data: null,
});

describe('the scenes of a home, page by page', () => {
  it('shows a scene once, where it stood first', async () => {
    const { pages, answer } = createList();
    void pages.refresh();
    await answer(scenes(5, 7, 7), 2);
    void pages.loadMore();
    await answer(scenes('7', 9));
    await answer(scenes(5, 7), 2);
    expect(pages.getSnapshot()).toMatchObject({ status: 'content', nextPage: null });
    expect(pages.getSnapshot().data?.map(String)).toEqual(['5', '7', '9']);
  });

  it('ends a further page for a refresh, and never a refresh for a further page', async () => {
    const { pages, asked, answer } = createList();
    void pages.refresh();
    await answer(scenes(1), 2);
    void pages.loadMore();
    void pages.refresh();
    void pages.loadMore();
    void pages.refresh();
    expect(asked.map(({ page, signal }) => [page, signal?.aborted])).toEqual([
      [2, true],
      [1, false],
    ]);
    await answer(scenes(2));
    expect(pages.getSnapshot()).toMatchObject({ data: [1], status: 'refreshing' });
    await answer(scenes(3));
    expect(pages.getSnapshot()).toMatchObject({ data: [3], status: 'content' });
  });

  it('keeps what it shows when a further page fails, and asks for that page again only by hand', async () => {
    const { pages, asked, answer } = createList();
    void pages.refresh();
    await answer(scenes(1), 2);
    void pages.loadMore();
    await answer(scenes(2), 2);
    const problem = { problem: 'INVALID_RESPONSE' };
    expect(pages.getSnapshot()).toMatchObject({ data: [1], status: 'content', moreError: problem });
    void pages.loadMore();
    expect(asked).toEqual([]);
    void pages.retryMore();
    expect(asked[0]?.page).toBe(2);
    await answer(failure(403));
    expect(pages.getSnapshot()).toMatchObject({ data: null, status: 'permission', nextPage: null });
  });

  it('hides no scene when others were deleted between two pages', async () => {
    const { pages, asked, answer } = createList();
    void pages.refresh();
    await answer(scenes(1, 2, 3), 2);
    void pages.loadMore();
    // The second was deleted: 4 has moved up to the first page.
    await answer(scenes(5, 6));
    expect(asked[0]?.page).toBe(1);
    await answer(scenes(1, 3, 4), 2);
    expect(pages.getSnapshot().data).toEqual([1, 2, 3, 4, 5, 6]);
  });

  it('reads all pages anew that it shows, and shows the first alone to someone who comes back', async () => {
    const { pages, asked, answer } = createList();
    void pages.refresh();
    await answer(scenes(1, 2), 2);
    void pages.loadMore();
    await answer(scenes(3, 4), 3);
    await answer(scenes(1, 2), 2);
    const { data } = pages.getSnapshot();

    void pages.refresh();
    await answer(scenes(1, 2), 2);
    expect(pages.getSnapshot()).toMatchObject({ data: [1, 2, 3, 4], status: 'refreshing' });
    await answer(scenes(3, 4), 3);
    await answer(scenes(1, 2), 2);
    expect(asked).toEqual([]);
    expect(pages.getSnapshot()).toMatchObject({ status: 'content', nextPage: 3 });
    expect(pages.getSnapshot().data).toBe(data);

    pages.startOver();
    expect(pages.getSnapshot()).toMatchObject({ data: [1, 2], nextPage: 2 });
    void pages.refresh();
    await answer(scenes(1, 2), 2);
    expect(pages.getSnapshot().status).toBe('content');
  });

  it('takes nothing once it is no longer in front', async () => {
    const { pages, person, answer, asked } = createList();
    void pages.refresh();
    person.isHere = false;
    await answer(scenes(1));
    void pages.refresh();
    expect(pages.getSnapshot()).toMatchObject({ data: null, status: 'idle' });
    expect(asked).toEqual([]);
  });

  it('believes newer news more than a page that was asked for before', async () => {
    const { pages, records, answer } = createList();
    void pages.refresh();
    await answer(scenes(1, 2, 3));
    void pages.refresh();
    records.setActive(1, false);
    records.remove(2);
    await answer(scenes(1, 2, 3));
    expect(pages.getSnapshot().data).toEqual([1, 3]);
    expect(records.get(1)?.isActive).toBe(false);
    void pages.refresh();
    await answer(scenes(1));
    expect(records.get(1)?.isActive).toBe(true);
  });

  it('drops a deleted scene at once, whatever becomes of the tidying and the reload', async () => {
    const { pages, asked, answer } = createList();
    void pages.refresh();
    await answer(scenes(1, 2));
    void pages.refresh();
    void pages.remove(1);
    expect(pages.getSnapshot().data).toEqual([2]);
    expect(asked.map(({ signal }) => signal?.aborted)).toEqual([true, false]);
    await answer(scenes(1, 2));
    await answer(failure(500));
    expect(pages.getSnapshot()).toMatchObject({ data: [2], errorResponse: { status: 500 } });
  });
});
