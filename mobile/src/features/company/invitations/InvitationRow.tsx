import Ban from 'lucide-react-native/icons/ban';
import Share2 from 'lucide-react-native/icons/share-2';
import { Share, StyleSheet, View } from 'react-native';
import { invitationStatusRu, roleInCompanyRu } from '@/access/companyLabels';
import type { CompanyInvitation } from '@/api/companyApi';
import { Button } from '@/components/controls/Button';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { AppText } from '@/components/display/AppText';
import { useAction } from '@/data/useAction';
import { buildInviteLink } from '@/lib/buildInviteLink';
import { space } from '@/theme/scale';
import { systemAlert } from '@/toast/systemAlert';
import { fmtDate } from '../fmtDate';

type InvitationRowProps = {
  invitation: CompanyInvitation;
  /** Known only for an invitation that was created on this screen. */
  token: string | undefined;
  isRevoking: boolean;
  onRevoke: (id: string) => void;
};

const STATUS_TONES = {
  pending: 'warningText',
  accepted: 'successText',
  revoked: 'textMuted',
  expired: 'textMuted',
} as const;

export function InvitationRow({ invitation, token, isRevoking, onRevoke }: InvitationRowProps) {
  const { id, email, roleInCompany, status, expiresAt } = invitation;
  const link = token ? buildInviteLink(token) : null;
  const { mutate: shareLink } = useAction(
    (message: string) => Share.share({ message, title: 'Ссылка приглашения' }),
    { report: () => systemAlert('Ссылка', link ?? '', [{ text: 'ОК' }]) },
  );
  return (
    <View style={styles.row}>
      <AppText kind="strong">{email}</AppText>
      <AppText kind="second" tone="textMuted">
        {roleInCompanyRu(roleInCompany)} ·{' '}
        <AppText kind="second" tone={STATUS_TONES[status] ?? 'textMuted'}>
          {invitationStatusRu(status)}
        </AppText>{' '}
        · до {fmtDate(expiresAt)}
      </AppText>
      {link && (
        <View style={styles.link}>
          <AppText selectable kind="caption" tone="textSecondary">
            {link}
          </AppText>
          <Button
            wide
            small
            variant="outline"
            icon={Share2}
            title="Поделиться ссылкой"
            onPress={() => shareLink(link)}
          />
        </View>
      )}
      {status === 'pending' && (
        <RowActions>
          <RowAction
            danger
            icon={Ban}
            title="Отозвать"
            disabled={isRevoking}
            onPress={() => onRevoke(id)}
          />
        </RowActions>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ row: { gap: space.xs }, link: { gap: space.s } });
