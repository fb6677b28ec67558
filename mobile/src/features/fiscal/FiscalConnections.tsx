import Plus from 'lucide-react-native/icons/plus';
import Printer from 'lucide-react-native/icons/printer';
import { Button } from '@/components/controls/Button';
import { FormSecret, FormSelect, FormText } from '@/components/fields/FormFields';
import { LegalEntityFilter, LegalEntitySelect } from '@/components/fields/LegalEntityFields';
import { CardPart } from '@/components/layout/CardPart';
import { ListState } from '@/components/lists/ListState';
import { useFormLocked, useFormSelector, useFormValue } from '@/data/useRecordForm';
import { FiscalConnectionCard } from './FiscalConnectionCard';
import { FISCAL_PROVIDER_HINTS, OTHER } from './fiscalProviderHints';
import {
  connectionFields,
  type FiscalConnectionsState,
  NO_LEGAL_ENTITY,
} from './useFiscalConnections';

const PROVIDER_OPTIONS = FISCAL_PROVIDER_HINTS.map(({ code, label }) => ({ id: code, label }));

export function FiscalConnections({ s }: { s: FiscalConnectionsState }) {
  const { legalEntity, connectionsQ, groupedConnections } = s;
  const groupTitle = (key: string) =>
    key === NO_LEGAL_ENTITY ? 'Без юрлица' : legalEntity.nameOf(key);
  return (
    <>
      <LegalEntityFilter choice={legalEntity} caption="Фильтр по юрлицу" allLabel="Все" />
      {s.canWrite && <NewConnectionForm s={s} />}
      <ListState
        query={connectionsQ}
        refetchText="Не удалось обновить список"
        isEmpty={groupedConnections.length === 0}
        emptyIcon={Printer}
        emptyText="Подключений пока нет."
      >
        {groupedConnections.flatMap(({ key, connections }) =>
          connections.map((connection, index) => (
            <CardPart key={connection.id} title={index === 0 ? groupTitle(key) : undefined}>
              <FiscalConnectionCard connection={connection} s={s} />
            </CardPart>
          )),
        )}
      </ListState>
    </>
  );
}

function NewConnectionForm({ s }: { s: FiscalConnectionsState }) {
  const { legalEntity, newConn: form, createConnM } = s;
  const providerMode = useFormValue(form, 'providerMode');
  const isFilled = useFormSelector(form, (values) =>
    Object.values(connectionFields(values)).every(Boolean),
  );
  const isLocked = useFormLocked(form);
  return (
    <CardPart title="Новое подключение">
      <LegalEntitySelect
        choice={legalEntity}
        caption="Юрлицо"
        title="Юрлицо подключения"
        disabled={isLocked}
      />
      <FormSelect
        form={form}
        name="providerMode"
        caption="Провайдер кассы"
        options={PROVIDER_OPTIONS}
      />
      {providerMode === OTHER && (
        <FormText
          form={form}
          name="customProvider"
          placeholder="Код провайдера (латиница, например my_ofd)"
          autoCapitalize="none"
        />
      )}
      <FormText
        form={form}
        name="providerCompanyRef"
        placeholder="Идентификатор компании у провайдера"
        autoCapitalize="none"
      />
      <FormSecret form={form} name="activeKey" placeholder="Текущий ключ доступа" />
      <Button
        wide
        icon={Plus}
        title={createConnM.isPending ? 'Добавление…' : 'Добавить подключение'}
        disabled={!isFilled || !legalEntity.chosenId}
        action={createConnM}
      />
    </CardPart>
  );
}
