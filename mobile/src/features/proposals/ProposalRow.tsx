import Ban from 'lucide-react-native/icons/ban';
import Check from 'lucide-react-native/icons/check';
import FileDown from 'lucide-react-native/icons/file-down';
import Mail from 'lucide-react-native/icons/mail';
import Pencil from 'lucide-react-native/icons/pencil';
import { StyleSheet, View } from 'react-native';
import type { Proposal, ProposalStatus } from '@/api/proposalsApi';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { AppText } from '@/components/display/AppText';
import { useIsChanging } from '@/data/writes';
import { labelOf } from '@/format/labelOf';
import { space } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';

const STATUS_LABELS: Record<ProposalStatus, string> = {
  draft: 'Черновик',
  ready: 'Готово',
  sent: 'Отправлено',
  cancelled: 'Отменено',
};

export type ProposalRowActions = Record<
  'edit' | 'pdf' | 'docx' | 'email' | 'markSent' | 'cancel',
  (proposal: Proposal) => void
>;

export type ProposalRowProps = { proposal: Proposal; canWrite: boolean; on: ProposalRowActions };

export function ProposalRow({ proposal, canWrite, on }: ProposalRowProps) {
  const { colors } = useAppTheme();
  const { id, title, status, legacyFreeform } = proposal;
  const isChanging = useIsChanging(['proposal', id]);
  // What is sent now would be the former text, or the former file.
  const isWritten = useIsChanging(
    ['proposal', id],
    ['proposal', id, 'text'],
    ['proposal', id, 'pdf'],
    ['proposal', id, 'docx'],
  );
  const isLoadingPdf = useIsChanging(['download', 'proposalPdf', id]);
  const isLoadingDocx = useIsChanging(['download', 'proposalDocx', id]);
  const canEdit = canWrite && (status === 'draft' || status === 'ready');
  const canCancel = canWrite && status !== 'cancelled';
  const canSend = canCancel && status !== 'sent';
  return (
    <View aria-label={title} style={stylesOf(colors).row}>
      <AppText kind="strong">{title}</AppText>
      <AppText kind="caption" tone="textMuted">
        {labelOf(STATUS_LABELS, status)}
      </AppText>
      <RowActions>
        {canEdit && (
          <RowAction icon={Pencil} title="Редактировать" onPress={() => on.edit(proposal)} />
        )}
        <RowAction
          icon={FileDown}
          title="PDF"
          disabled={isWritten || isLoadingPdf}
          onPress={() => on.pdf(proposal)}
        />
        {!legacyFreeform && (
          <RowAction
            icon={FileDown}
            title="DOCX"
            disabled={isWritten || isLoadingDocx}
            onPress={() => on.docx(proposal)}
          />
        )}
        {canSend && (
          <RowAction
            icon={Mail}
            title="Email"
            disabled={isWritten}
            onPress={() => on.email(proposal)}
          />
        )}
        {canSend && (
          <RowAction
            icon={Check}
            title="Отправлено"
            disabled={isChanging}
            onPress={() => on.markSent(proposal)}
          />
        )}
        {canCancel && (
          <RowAction
            danger
            icon={Ban}
            title="Отменить"
            disabled={isChanging}
            onPress={() => on.cancel(proposal)}
          />
        )}
      </RowActions>
    </View>
  );
}

const stylesOf = themedStyles((colors) => ({
  row: {
    gap: 2,
    paddingVertical: space.m,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
  },
}));
