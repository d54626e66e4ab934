import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { insist } from '../../core/shapes/retry';
import { whenIdle } from '../../platform/idle';
import { fetchAhead } from '../state/lazyPart';
import type * as native from './useSortableRows';

let known: ReturnType<typeof native.useSortableRows> = null;

/** What the keyboard can reach there, in order. */
const stopsIn = (place: unknown): HTMLElement[] =>
  place instanceof Element ? [...place.querySelectorAll<HTMLElement>('[tabindex="0"]')] : [];

/** Whether another page covers the rows, from which the keyboard will come back. */
const isCovered = (place: unknown) => place instanceof Element && !place.checkVisibility();

/** Moving rows takes more code than all the rest of the first screen, which does not wait for it. */
export const useSortableRows: typeof native.useSortableRows = (place, isWanted) => {
  const [sortable, setSortable] = useState(known);
  const focused = useRef(-1);
  const isWaiting = isWanted && !sortable;
  useEffect(() => {
    if (!isWaiting) return;
    let isOver = false;
    async function load() {
      // The other views of the home are fetched first: more people open one than move a room.
      await fetchAhead('home');
      await whenIdle();
      const { SortableRows } = await insist(() => import('./SortableRows'));
      known ??= { Rows: SortableRows };
      // The rows are drawn anew with it: no press and no dialog may get lost, nor the keyboard's place.
      const isTouched = () =>
        document.querySelector('html:active, [aria-modal=true]') ?? isCovered(place.current);
      while (!isOver && isTouched()) await whenIdle();
      if (isOver) return;
      focused.current = stopsIn(place.current).findIndex((stop) => stop.matches(':focus'));
      setSortable(known);
    }
    // Until it is there the buttons of the rows move them.
    void load();
    return () => void (isOver = true);
  }, [isWaiting, place]);
  useLayoutEffect(() => {
    stopsIn(place.current)[focused.current]?.focus();
    focused.current = -1;
  }, [sortable, place]);
  return sortable;
};
