import RotateCcw from 'lucide-react-native/icons/rotate-ccw';
import { useState } from 'react';
import type { DocumentLifecycle, DocumentRegistryScope } from '@/api/documentsApi';
import { ChipRow } from '@/components/controls/Chips';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { Labelled } from '@/components/fields/Labelled';
import { labelOptions, NONE } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { TasksPickerModal } from '@/components/fields/TasksPickerModal';
import { SideBySide } from '@/components/layout/SideBySide';
import type { LoadableQuery } from '@/components/lists/ListState';
import { nameIn } from '@/format/nameIn';
import { chosenName, type Named, namedEmployees, optionsOf, typeOptions } from '../documentOptions';
import { type DocumentsContext, onlyIf } from '../state/useDocumentsContext';
import type { DocumentsRegistry } from '../state/useDocumentsRegistry';

const SCOPES = labelOptions({ general: 'Общие', counterparty: 'Контрагенты', hr: 'Кадровые' });
const LIFECYCLES = labelOptions({
  active: 'Активные',
  dismissed: 'Завершённые (кадры)',
  completed: 'Архив',
});
const TYPES = [...typeOptions(false), ...typeOptions(true)].map(({ id, label }) => ({
  id,
  name: label,
}));

type Props = { m: DocumentsContext & DocumentsRegistry };

export function RegistryFilters({ m }: Props) {
  const { counterparties } = m;
  return (
    <>
      <SideBySide>
        <SelectField
          caption="Область"
          title="Область реестра"
          value={m.docsScope}
          options={SCOPES}
          onSelect={(id) => m.setDocsScope(id as DocumentRegistryScope)}
        />
        <SelectField
          caption="Показать"
          title="Жизненный цикл"
          value={m.lifecycle}
          options={LIFECYCLES}
          onSelect={(id) => m.setLifecycle(id as DocumentLifecycle)}
        />
      </SideBySide>
      {m.docsScope === 'counterparty' && (
        <SelectField
          caption="Контрагент"
          value={m.registryCpFilter}
          display={
            m.registryCpFilter
              ? chosenName(counterparties, m.registryCpFilter)
              : 'Выберите контрагента'
          }
          options={[NONE, ...optionsOf(counterparties.items)]}
          query={counterparties.query}
          onSelect={m.setRegistryCpFilter}
        />
      )}
      <ExtraFilters m={m} />
    </>
  );
}

type PickedName = 'legalEntityId' | 'type' | 'projectId' | 'employeeUserId';

type PickedFilter = {
  id: PickedName;
  name: string;
  title: string;
  items: readonly Named[];
  query?: LoadableQuery;
};

/** In one scrolling line, because wrapped they push the documents off a narrow screen. */
function ExtraFilters({ m }: Props) {
  const { registryFilters: filters, setRegistryFilters: setFilters } = m;
  const [openId, setOpenId] = useState<PickedName | null>(null);
  const employees = onlyIf(m.isManagerOrAbove, m.employees);
  const picked: PickedFilter[] = [
    { id: 'legalEntityId', name: 'Юрлицо', title: 'Фильтр: юрлицо', ...m.legalEntities },
    { id: 'type', name: 'Тип документа', title: 'Фильтр: тип документа', items: TYPES },
    { id: 'projectId', name: 'Проект', title: 'Фильтр: проект', ...m.projects },
    {
      id: 'employeeUserId',
      name: 'Сотрудник (кадры)',
      title: 'Фильтр: сотрудник',
      items: namedEmployees(employees.items),
      query: employees.query,
    },
  ];
  const chips: { id: keyof typeof filters; label: string }[] = [
    ...picked.map(({ id, name, items }) => ({
      id,
      label: `${name}: ${nameIn(items, filters[id]) || '— все'}`,
    })),
    { id: 'createdByMe', label: `Только мои: ${filters.createdByMe ? 'да' : 'нет'}` },
  ];
  const activeIds = chips.map(({ id }) => id).filter((id) => filters[id]);
  const open = picked.find(({ id }) => id === openId);

  const press = (id: keyof typeof filters) => {
    if (id === 'createdByMe') return setFilters({ createdByMe: !filters.createdByMe });
    if (id === 'employeeUserId') m.loadEmployeeFilter();
    setOpenId(id);
  };

  return (
    <Labelled label="Доп. фильтры listDocuments (как на вебе)">
      <ChipRow scroll options={chips} value={activeIds} onChange={press} />
      {activeIds.length > 0 && (
        <RowActions>
          <RowAction icon={RotateCcw} title="Сбросить фильтры" onPress={m.resetRegistryFilters} />
        </RowActions>
      )}
      {open && (
        <TasksPickerModal
          visible
          title={open.title}
          options={[{ id: '', label: 'Все' }, ...optionsOf(open.items)]}
          query={open.query}
          selectedId={filters[open.id]}
          onClose={() => setOpenId(null)}
          onSelect={(id) => {
            setOpenId(null);
            setFilters({ [open.id]: id });
          }}
        />
      )}
    </Labelled>
  );
}
