import { use, useEffect, useRef } from 'react';
import type { TextInstance } from 'react-native';
import { buildConfig } from '../../core/config/buildConfig';
import { afterFrame } from '../../platform/idle';
import { beginFocus } from './returnFocus.web';
import { ShownPage } from './shownPage';
import type { usePageTitle as OnPhone } from './usePageTitle';

export const usePageTitle: typeof OnPhone = (title) => {
  const isShown = use(ShownPage);
  const heading = useRef<TextInstance>(null);
  useEffect(() => {
    if (!isShown || title === undefined) return;
    document.title = [title, buildConfig.name].filter(Boolean).join(' – ');
  }, [isShown, title]);
  // The focus waits for the first frame: to move it earlier, the browser has to lay the page out twice.
  useEffect(() => afterFrame(() => beginFocus(heading.current)), []);
  return { ref: heading, tabIndex: -1 };
};
