import { createStore, type ReadableStore } from '../../core/shapes/store';

export type SectionKey = 'description' | 'tutorial';

interface Layout {
  y: number;
  height: number;
}

interface ScrollPosition {
  offset: number;
  viewport: number;
  content: number;
}

interface SectionScrollState {
  /** The section that is being read. */
  selected: SectionKey;
  /** Heights; 0 until they are measured. */
  viewport: number;
  chips: number;
  last: number;
}

/** Milliseconds that scrolling to a section may take: what it passes on the way is not being read. */
const WAY = 800;
/** A page that is hardly taller than its window has no end to speak of. */
const SLACK = 20;
const NEAR_END = 100;

export interface SectionScroll extends ReadableStore<SectionScrollState> {
  /** Takes the sections in the order in which they stand. */
  setSections: (keys: readonly SectionKey[]) => void;
  measureSection: (key: SectionKey, layout: Layout) => void;
  measureChips: (height: number) => void;
  measureViewport: (height: number) => void;
  /** Where to scroll to; null while the place of the section is not known. */
  choose: (key: SectionKey) => number | null;
  /** Someone scrolls by hand, or the way has ended. */
  releaseScrollLock: () => void;
  handleScroll: (position: ScrollPosition) => void;
}

/** Follows a page of sections under a pinned row that names them. */
export function createSectionScroll(): SectionScroll {
  const { publish, ...store } = createStore<SectionScrollState>({
    selected: 'description',
    viewport: 0,
    chips: 0,
    last: 0,
  });
  let sections: readonly SectionKey[] = [];
  let lockedUntil = 0;
  const layouts = new Map<SectionKey, Layout>();

  function change(fields: Partial<SectionScrollState>) {
    const held = store.getSnapshot();
    const next = { ...held, ...fields };
    const isSame =
      next.selected === held.selected &&
      next.viewport === held.viewport &&
      next.chips === held.chips &&
      next.last === held.last;
    if (!isSame) publish(next);
  }

  function sectionAt({ offset, viewport, content }: ScrollPosition): SectionKey | undefined {
    const isAtEnd = content > viewport + SLACK && content - offset - viewport < NEAR_END;
    if (isAtEnd) return sections.at(-1);
    const probe = offset + store.getSnapshot().chips + 4;
    const passed = sections.filter((key) => (layouts.get(key)?.y ?? Infinity) <= probe);
    return passed.at(-1) ?? sections[0];
  }

  return {
    ...store,
    setSections(keys) {
      sections = keys;
      const [first] = keys;
      if (first && !keys.includes(store.getSnapshot().selected)) change({ selected: first });
    },
    measureSection(key, layout) {
      layouts.set(key, layout);
      if (key === sections.at(-1)) change({ last: layout.height });
    },
    measureChips: (chips) => change({ chips }),
    measureViewport: (viewport) => change({ viewport }),
    choose(key) {
      const layout = layouts.get(key);
      if (!layout) return null;
      lockedUntil = Date.now() + WAY;
      change({ selected: key });
      return Math.max(0, layout.y - store.getSnapshot().chips);
    },
    releaseScrollLock() {
      lockedUntil = 0;
    },
    handleScroll(position) {
      if (Date.now() < lockedUntil || sections.length < 2) return;
      change({ selected: sectionAt(position) });
    },
  };
}

/** Space below the sections, so that the last one reaches the chips and the end clears the add button. */
export function spaceBelow(
  { viewport, chips, last }: SectionScrollState,
  sections: number,
  footer: number,
): number {
  if (sections < 2 || viewport === 0 || chips === 0) return footer;
  return Math.max(footer, viewport - chips - last);
}
