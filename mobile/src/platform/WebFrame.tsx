import { useRef } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import { openExternalLink } from './externalLink';
import { guardNavigation, inertPage } from './inertPage';
import { injectInParts } from './injectInParts';

type WebFrameProps = (
  | { html: string; uri?: undefined; referrer?: undefined }
  /** `referrer` is the page that the frame claims to be part of. Some video players insist on one. */
  | { uri: string; html?: undefined; referrer: string }
) & {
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
  referrer,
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
      source={
        html === undefined
          ? { uri, headers: { Referer: referrer } }
          : { html: scripts ? html : inertPage(html) }
      }
      {...(html !== undefined && !scripts && INERT)}
      accessibilityLabel={label}
      allowFileAccess={false}
      javaScriptEnabled={scripts}
      domStorageEnabled={scripts}
      setDisplayZoomControls={false}
      allowsFullscreenVideo={uri !== undefined}
      onOpenWindow={openOutside}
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
  onShouldStartLoadWithRequest: guardNavigation,
  nestedScrollEnabled: true,
};

/** A tapped link to a new window. Unhandled, it would load where nobody sees it. */
const openOutside = ({ nativeEvent }: { nativeEvent: { targetUrl: string } }) =>
  void openExternalLink(nativeEvent.targetUrl);

const ignore = () => {};

const styles = StyleSheet.create({ frame: { flex: 1, backgroundColor: 'transparent' } });
