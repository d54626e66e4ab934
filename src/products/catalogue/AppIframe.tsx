import { useRef, useState } from 'react';
import { Linking, StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import { buildSettings } from '../../platform/buildSettings';
import { useBackPress } from '../../ui/surface/useBackPress';
import { buildHtml } from './videoPage';

interface Props {
  src: string;
  /** What a screen reader calls it. */
  title: string;
}

const FULL = 'full';
const TELL_OF_FULL_SCREEN = `document.addEventListener('fullscreenchange', () =>
  ReactNativeWebView.postMessage(document.fullscreenElement ? '${FULL}' : ''))`;

function openBeside(address: string) {
  if (/^https?:/.test(address)) Linking.openURL(address).catch(() => undefined);
}

/** Plays the video at an address. It fills its frame. */
export function AppIframe({ src, title }: Props) {
  const page = useRef<WebView<object>>(null);
  const [isFull, setIsFull] = useState(false);
  const leaveFullScreen = () => page.current?.injectJavaScript('document.exitFullscreen()');
  useBackPress(isFull ? leaveFullScreen : undefined);
  return (
    <WebView<object>
      ref={page}
      accessibilityLabel={title}
      // Video players refuse to play in a page that has no address.
      source={{ html: buildHtml(src), baseUrl: buildSettings.website }}
      // The website may be on https while a video is not.
      mixedContentMode="always"
      allowsFullscreenVideo
      injectedJavaScript={TELL_OF_FULL_SCREEN}
      onMessage={({ nativeEvent }) => setIsFull(nativeEvent.data === FULL)}
      // A link that leaves the player would open a page that nobody sees.
      onOpenWindow={({ nativeEvent }) => openBeside(nativeEvent.targetUrl)}
      androidLayerType="hardware"
      // A finger that lands on the video scrolls the page around it.
      overScrollMode="never"
      showsHorizontalScrollIndicator={false}
      showsVerticalScrollIndicator={false}
      style={styles.view}
    />
  );
}

const styles = StyleSheet.create({ view: { backgroundColor: '#000' } });
