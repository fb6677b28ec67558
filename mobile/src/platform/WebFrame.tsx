import { useRef } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import { guardNavigation, inertPage } from './inertPage';
import { injectInParts } from './injectInParts';

type WebFrameProps = ({ html: string; uri?: undefined } | { uri: string; html?: undefined }) & {
  /** What a screen reader says for the frame. */
  label: string;
  /** Whether the page may run scripts of its own. In `html` without them only tapped links act. */
  scripts?: boolean;
  /** Runs in the page once it has loaded; the page needs `scripts`. */
  scriptAfterLoad?: string;
  /** Texts that the page sends with `ReactNativeWebView.postMessage`. */
  onMessage?: (text: string) => void;
  onFailed?: () => void;
};

/** A page in a frame of its own, which reaches neither the app's files nor its storage. */
export function WebFrame({
  html,
  uri,
  label,
  scripts = false,
  scriptAfterLoad,
  onMessage,
  onFailed,
}: WebFrameProps) {
  const view = useRef<WebView>(null);
  // Android can report one load twice.
  const injected = useRef<string>(undefined);
  const inject = () => {
    if (!scriptAfterLoad || injected.current === scriptAfterLoad) return;
    injected.current = scriptAfterLoad;
    injectInParts(scriptAfterLoad, (part) => view.current?.injectJavaScript(part));
  };
  return (
    <WebView
      ref={view}
      source={html === undefined ? { uri } : { html: scripts ? html : inertPage(html) }}
      {...(html !== undefined && !scripts && INERT)}
      accessibilityLabel={label}
      allowFileAccess={false}
      javaScriptEnabled={scripts}
      domStorageEnabled={scripts}
      setDisplayZoomControls={false}
      onLoad={inject}
      onMessage={onMessage && (({ nativeEvent }) => onMessage(nativeEvent.data))}
      onError={onFailed}
      onHttpError={onFailed}
      // Unhandled, a page that ran out of memory would take the app with it.
      onRenderProcessGone={onFailed ?? ignore}
      style={styles.frame}
    />
  );
}

const INERT = {
  // A URL outside this list would be opened by the library itself, whatever its scheme.
  originWhitelist: ['*'],
  // With one window, a link to a new one reaches the guard too.
  setSupportMultipleWindows: false,
  onShouldStartLoadWithRequest: guardNavigation,
  nestedScrollEnabled: true,
};

const ignore = () => {};

const styles = StyleSheet.create({ frame: { flex: 1, backgroundColor: 'transparent' } });
