import Check from 'lucide-react-native/icons/check';
import ExternalLink from 'lucide-react-native/icons/external-link';
import { StyleSheet, View } from 'react-native';
import type { TrainingMaterial } from '@/api/trainingApi';
import { TaskVoiceMessagePlayer } from '@/components/chat/TaskVoiceMessagePlayer';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { Notice } from '@/components/display/Notice';
import { Card } from '@/components/layout/Card';
import { resolveDownloadUrl } from '@/lib/resolveDownloadUrl';
import { webAppBaseUrl } from '@/lib/webAppBaseUrl';
import { openExternalLink } from '@/platform/externalLink';
import { WebFrame } from '@/platform/WebFrame';
import { radius } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { systemAlert } from '@/toast/systemAlert';
import { needsFile, typeAndReadMark } from './trainingLabels';
import { isWebUrl, videoEmbedUrl } from './videoEmbedUrl';

type MaterialViewerProps = { material: TrainingMaterial; onAck?: () => void; ackPending?: boolean };

export function MaterialViewer({ material, onAck, ackPending }: MaterialViewerProps) {
  return (
    <Card title={material.title || '—'} hint={`Тип: ${typeAndReadMark(material)}`}>
      <Content key={material.id} material={material} />
      {material.acknowledged ? (
        <Notice tone="success" text="Ознакомление подтверждено" />
      ) : (
        onAck && <Button main icon={Check} title="Ознакомлен" busy={ackPending} onPress={onAck} />
      )}
    </Card>
  );
}

const wrapInPage = (body: string, text: string, background: string) =>
  `<!doctype html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><style>body{margin:12px;font:15px/1.4 Roboto,sans-serif;color:${text};background:${background}}img{max-width:100%}ol,ul{padding-left:24px}</style></head><body>${body}</body></html>`;

function Content({ material }: { material: TrainingMaterial }) {
  const { colors } = useAppTheme();
  const { type, title, contentHtml, externalVideoUrl, downloadUrl } = material;
  if (type === 'text' || type === 'ai_guide') {
    if (!contentHtml) return <AppText tone="textMuted">Нет содержимого</AppText>;
    return (
      <View style={styles.frame}>
        <WebFrame label={title} html={wrapInPage(contentHtml, colors.text, colors.surfaceMuted)} />
      </View>
    );
  }
  if (type === 'video') {
    if (!externalVideoUrl) return null;
    const player = videoEmbedUrl(externalVideoUrl);
    if (!player) return <Link title="Открыть видео" url={externalVideoUrl} />;
    return (
      <View style={styles.frame}>
        <WebFrame scripts label={title} uri={player} referrer={webAppBaseUrl()} />
      </View>
    );
  }
  if (!needsFile(type)) return null;
  if (downloadUrl) {
    // Whatever is not a web URL is read as a path of the backend, so no other scheme is opened.
    const url = resolveDownloadUrl(downloadUrl);
    if (type === 'audio') return <TaskVoiceMessagePlayer url={url} />;
    return <Link title="Скачать / открыть файл" url={url} />;
  }
  return (
    <View>
      <AppText tone="textMuted">Файл не загружен</AppText>
      {material.storageKey ? (
        <AppText kind="caption" tone="textMuted">
          Файловое хранилище не настроено на сервере — скачивание недоступно.
        </AppText>
      ) : null}
    </View>
  );
}

async function openLink(url: string) {
  const isOpened = isWebUrl(url) && (await openExternalLink(url));
  if (!isOpened) systemAlert('Ошибка', 'Не удалось открыть ссылку');
}

function Link({ title, url }: { title: string; url: string }) {
  return (
    <Button
      wide
      variant="outline"
      icon={ExternalLink}
      title={title}
      onPress={() => openLink(url)}
    />
  );
}

const styles = StyleSheet.create({
  frame: { height: 200, overflow: 'hidden', borderRadius: radius.field },
});
