import type { Ref } from 'react';
import type { TextInstance } from 'react-native';

interface HeadingProps {
  ref?: Ref<TextInstance>;
  tabIndex?: -1;
}

/**
 * Names the page for the browser, which reads the name out and lists it among the visited ones; an
 * empty title leaves the name of the app. The answer belongs on the heading: a page that opens begins there.
 */
export function usePageTitle(_title: string | undefined): HeadingProps {
  return {};
}
