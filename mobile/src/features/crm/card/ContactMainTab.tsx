import { Button } from '@/components/controls/Button';
import { InfoRow } from '@/components/display/InfoRow';
import { Notice } from '@/components/display/Notice';
import { Card } from '@/components/layout/Card';
import { ListState } from '@/components/lists/ListState';
import { useFormSelector } from '@/data/useRecordForm';
import { ContactFormFields } from '../ContactFormFields';
import type { CrmEmployees } from '../state/useCrmEmployees';
import type { CrmRights } from '../state/useCrmRights';
import type { OpenContact } from '../state/useOpenContact';

export function ContactMainTab({ s }: { s: OpenContact & CrmEmployees & CrmRights }) {
  const { contactForm: form, updateContactM, insightsQ, canWrite } = s;
  const hasName = useFormSelector(form, ({ name }) => name.trim() !== '');
  const insights = insightsQ.data;
  return (
    <>
      <Card>
        <ContactFormFields s={s} form={form} editable={canWrite} />
        {canWrite && (
          <Button
            main
            title={updateContactM.isPending ? 'Сохранение…' : 'Сохранить контакт'}
            disabled={!hasName}
            action={updateContactM}
          />
        )}
      </Card>
      <Card>
        <ListState query={insightsQ}>
          <InfoRow strong label="Дней на этапе:" value={String(insights?.inStageDays ?? 0)} />
          <InfoRow
            strong
            label="Просроченных задач:"
            value={String(insights?.overdueTasks ?? 0)}
            tone={insights?.overdueTasks ? 'dangerText' : undefined}
          />
          <InfoRow strong label="Связанных сделок:" value={String(insights?.linkedDeals ?? 0)} />
          <Notice text={insights?.recommendation} />
        </ListState>
      </Card>
    </>
  );
}
