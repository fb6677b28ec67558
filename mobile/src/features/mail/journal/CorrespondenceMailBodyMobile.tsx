import { useQuery } from '@tanstack/react-query';
import { ActivityIndicator } from 'react-native';
import { type CorrespondenceItem, getOutboundEmail } from '@/api/companyMailApi';
import { AppText } from '@/components/display/AppText';
import { FailedState } from '@/components/lists/ListState';
import { useAppTheme } from '@/theme/ThemeProvider';
import { MailFrame } from '../MailFrame';
import { mailSnippetFromHtml } from '../mailFormat';
import { mailKeys } from '../mailQueries';

/** The body of the open e-mail. It is requested only now. */
export function CorrespondenceMailBodyMobile({ email }: { email: CorrespondenceItem }) {
  const { colors } = useAppTheme();
  const { data, isPending, refetch } = useQuery({
    queryKey: mailKeys.email(email.id),
    queryFn: () => getOutboundEmail(email.id),
  });
  if (!data && !isPending) {
    return <FailedState text="Не удалось загрузить письмо" onRetry={refetch} />;
  }
  const snippet = mailSnippetFromHtml(data ? data.bodyHtml : email.bodyPreview);
  return (
    <>
      {snippet ? (
        <AppText kind="caption" tone="textMuted" numberOfLines={1}>
          {snippet}
        </AppText>
      ) : null}
      {data ? (
        <MailFrame html={data.bodyHtml} label="Текст письма" height={160} />
      ) : (
        <ActivityIndicator color={colors.brand600} />
      )}
    </>
  );
}
