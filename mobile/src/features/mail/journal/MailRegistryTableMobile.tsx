import Reply from 'lucide-react-native/icons/reply';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { CorrespondenceItem } from '@/api/companyMailApi';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { DataTable } from '@/components/lists/DataTable';
import type { ListHandle } from '@/components/lists/listProps';
import { ScrollIntoView } from '@/components/page/ScrollIntoView';
import { useAction } from '@/data/useAction';
import { CorrespondenceMailBodyMobile } from './CorrespondenceMailBodyMobile';
import { mailRegistryColumns } from './mailRegistryColumns';
import type { JournalList } from './useJournalList';

type MailRegistryTableProps = {
  list: JournalList;
  /** Absent for a user who may not write. */
  onReply?: (email: CorrespondenceItem) => void;
};

// The section grows to its new height first: until then the page has no room to scroll that far.
const UNFOLDING_MS = 350;

export function MailRegistryTableMobile({ list, onReply }: MailRegistryTableProps) {
  const { emails, expandedId, toggle, linkedId, onLinkedShown } = list;
  const { isRunning, mutate } = list.downloadM;
  const { refetch } = list.listQ;
  // Its own flag: a poll must not pull the spinner down over the rows.
  const pullM = useAction(() => refetch());
  const table = useRef<ListHandle>(null);

  const [revealedId, setRevealedId] = useState('');
  const reveal = useEffectEvent((id: string) => {
    const index = emails.findIndex((email) => email.id === id);
    if (index >= 0) table.current?.scrollToIndex({ index, animated: true });
    setRevealedId(id);
    onLinkedShown();
  });
  useEffect(() => {
    if (!linkedId) return;
    const timer = setTimeout(() => reveal(linkedId), UNFOLDING_MS);
    return () => clearTimeout(timer);
  }, [linkedId]);

  const renderBelow = (email: CorrespondenceItem) => {
    const isOpen = email.id === expandedId;
    if (!isOpen && !email.errorMessage) return null;
    return (
      <>
        {email.errorMessage ? (
          <AppText kind="caption" tone="dangerText" numberOfLines={2}>
            {email.errorMessage}
          </AppText>
        ) : null}
        {isOpen && <CorrespondenceMailBodyMobile email={email} />}
        {isOpen && onReply && (
          <Button
            small
            variant="outline"
            icon={Reply}
            title="Ответить"
            onPress={() => onReply(email)}
          />
        )}
      </>
    );
  };

  return (
    <ScrollIntoView when={revealedId}>
      <DataTable
        ref={table}
        columns={mailRegistryColumns({ isRunning, mutate })}
        rows={emails}
        selectedKey={expandedId}
        onRowPress={toggle}
        renderBelow={renderBelow}
        refreshing={pullM.isPending}
        onRefresh={() => pullM.mutate()}
      />
    </ScrollIntoView>
  );
}
