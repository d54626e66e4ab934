import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createSectionScroll, spaceBelow } from './sectionScroll';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function openPage() {
  const scroll = createSectionScroll();
  scroll.setSections(['description', 'tutorial']);
  scroll.measureViewport(600);
  scroll.measureChips(60);
  scroll.measureSection('description', { y: 400, height: 700 });
  scroll.measureSection('tutorial', { y: 1100, height: 200 });
  return {
    ...scroll,
    selected: () => scroll.getSnapshot().selected,
    scrollTo: (offset: number) => scroll.handleScroll({ offset, viewport: 600, content: 1800 }),
  };
}

test('marks the section that is being read', () => {
  const page = openPage();
  const at = [0, 1035, 1036, 500, 1101].map((offset) => (page.scrollTo(offset), page.selected()));
  expect(at).toEqual(['description', 'description', 'tutorial', 'description', 'tutorial']);
});

test('marks the last section at the end of the page, where its top never reaches the chips', () => {
  const page = openPage();
  page.handleScroll({ offset: 101, viewport: 600, content: 800 });
  expect(page.selected()).toBe('tutorial');
  page.handleScroll({ offset: 10, viewport: 600, content: 620 });
  expect(page.selected()).toBe('description');
});

test('keeps the chosen section while the page travels there, until someone takes over', () => {
  const page = openPage();
  expect(page.choose('tutorial')).toBe(1040);
  vi.advanceTimersByTime(799);
  page.scrollTo(500);
  expect(page.selected()).toBe('tutorial');
  vi.advanceTimersByTime(1);
  page.scrollTo(500);
  expect(page.selected()).toBe('description');

  page.choose('tutorial');
  page.releaseScrollLock();
  page.scrollTo(500);
  expect(page.selected()).toBe('description');
});

test('selects the only section there is, and no scrolling changes that', () => {
  const scroll = createSectionScroll();
  scroll.setSections(['tutorial']);
  scroll.handleScroll({ offset: 0, viewport: 600, content: 1800 });
  expect(scroll.getSnapshot().selected).toBe('tutorial');
  expect(scroll.choose('tutorial')).toBeNull();
});

test('leaves room for a short last section to reach the chips', () => {
  const page = openPage();
  expect(spaceBelow(page.getSnapshot(), 2, 100)).toBe(340);
  expect(spaceBelow(page.getSnapshot(), 1, 100)).toBe(100);
  expect(spaceBelow({ ...page.getSnapshot(), last: 590 }, 2, 100)).toBe(100);
});
