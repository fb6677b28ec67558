import { useEffect } from 'react';
import { AppText } from '@/components/display/AppText';
import { lazyScreen } from '@/components/layout/lazyScreen';

/** An AI answer. The Markdown parser is large, so it loads apart from the chats that use it. */
export const AiMarkdownMobile = lazyScreen(
  () => import('./MarkdownBlocks').then((m) => m.MarkdownBlocks),
  ({ text }) => <AppText>{text}</AppText>,
);

/** A chat loads the parser while it waits for its messages, so that none shows as plain text. */
export function usePreloadMarkdown() {
  useEffect(() => {
    void AiMarkdownMobile.preload();
  }, []);
}
