import { useEffect, useState } from 'react';
import { useStore } from '../core/shapes/useStore';
import { storage } from '../core/storage/storage';
import { createViewChoice } from './createViewChoice';
import type { HomeView } from './homeViews';

/** The view in which the home was left, and how to change it. */
export function useHomeView(familyID: string | null, keyOf: (familyID: string) => string) {
  const [choice] = useState(() => createViewChoice(storage.data, keyOf));
  useEffect(() => void choice.load(familyID), [choice, familyID]);
  const held = useStore(choice);
  return {
    view: held.familyID === familyID ? held.view : null,
    changeView: (view: HomeView) => familyID !== null && choice.change(familyID, view),
  };
}
