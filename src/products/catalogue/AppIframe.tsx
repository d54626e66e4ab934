// Comes with Expo, which shows its own pages in it.
import { WebView } from '@expo/dom-webview';
import { StyleSheet } from 'react-native';
import { buildHtml } from './videoPage';

interface Props {
  src: string;
  /** What a screen reader calls it. */
  title: string;
}

/** Plays the video at an address. It fills its frame. */
export function AppIframe({ src, title }: Props) {
  return (
    <WebView
      aria-label={title}
      source={{ uri: `data:text/html;charset=utf-8,${encodeURIComponent(buildHtml(src))}` }}
      // The page around it scrolls, wherever the finger lands.
      nestedScrollEnabled={false}
      showsHorizontalScrollIndicator={false}
      showsVerticalScrollIndicator={false}
      style={styles.view}
    />
  );
}

const styles = StyleSheet.create({ view: { flex: 1 } });
