import ScanText from 'lucide-react-native/icons/scan-text';
import { Button } from '@/components/controls/Button';
import { Card } from '@/components/layout/Card';
import { Page, type PageFrame } from '@/components/page/Page';
import { useFormLocked, useFormSelector } from '@/data/useRecordForm';
import type { CounterpartyForms } from '../state/useCounterpartyForms';
import type { DocumentsContext } from '../state/useDocumentsContext';
import { CounterpartyFormFields } from './CounterpartyFormFields';

type Props = { m: DocumentsContext & CounterpartyForms; frame: PageFrame };

export function CounterpartyCreateSection({ m, frame }: Props) {
  const { newCpForm: form, createCpM, extractCpFromFile } = m;
  const hasName = useFormSelector(form, ({ name }) => name.trim() !== '');
  return (
    <Page {...frame}>
      <Card title="Новый контрагент">
        <Button
          wide
          variant="outline"
          icon={ScanText}
          title="Извлечь реквизиты из файла"
          disabled={useFormLocked(form)}
          action={extractCpFromFile}
        />
        <CounterpartyFormFields
          form={form}
          legalEntities={m.legalEntities}
          bankCaption="Банк и реквизиты"
          contactsCaption="Контакты / паспорт (физлицо)"
        />
        <Button
          main
          title="Создать"
          disabled={m.documentsReadOnly || !hasName}
          action={createCpM}
        />
      </Card>
    </Page>
  );
}
