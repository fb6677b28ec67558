import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { INERT_SANDBOX, inertFrameContent } from './inertPage';
import type { WebFrame as PhoneFrame } from './WebFrame';

// Gives the page what the phone's web view has: a way to send texts, and scripts from outside.
const BRIDGE = `<script>
  window.ReactNativeWebView = { postMessage: (text) => parent.postMessage(text, '*') };
  addEventListener('message', (event) => {
    if (event.source !== parent) return;
    const script = document.createElement('script');
    script.textContent = event.data;
    document.head.append(script);
  });
</script>`;

/** Without "allow-same-origin" the page has an origin of its own, away from the app's storage. */
export const WebFrame: typeof PhoneFrame = ({
  html,
  uri,
  label,
  scripts = false,
  scriptAfterLoad,
  onMessage,
}) => {
  const frame = useRef<HTMLIFrameElement>(null);

  useEffect(() => {
    const listen = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow) onMessage?.(String(data));
    };
    addEventListener('message', listen);
    return () => removeEventListener('message', listen);
  }, [onMessage]);

  return (
    <View style={{ flex: 1 }}>
      <iframe
        ref={frame}
        title={label}
        src={uri}
        srcDoc={html === undefined ? undefined : scripts ? BRIDGE + html : inertFrameContent(html)}
        sandbox={scripts ? 'allow-scripts' : html === undefined ? '' : INERT_SANDBOX}
        onLoad={() => {
          if (scriptAfterLoad) frame.current?.contentWindow?.postMessage(scriptAfterLoad, '*');
        }}
        style={{ flex: 1, border: 0 }}
      />
    </View>
  );
};
