import RotateCcw from 'lucide-react-native/icons/rotate-ccw';
import { useState } from 'react';
import type { DocumentLifecycle, DocumentRegistryScope } from '@/api/documentsApi';
import { ActionRow } from '@/components/controls/ActionRow';
import { Chip } from '@/components/controls/Chips';
import { RowAction } from '@/components/controls/RowActions';
import { Labelled } from '@/components/fields/Labelled';
import { NONE } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { type PickerOption, TasksPickerModal } from '@/components/fields/TasksPickerModal';
import { SideBySide } from '@/components/layout/SideBySide';
import type { LoadableQuery } from '@/components/lists/ListState';
import { labelOptions, namedEmployees, nameIn, optionsOf, typeOptions } from '../documentOptions';
import { type DocumentsContext, onlyIf } from '../state/useDocumentsContext';
import type { DocumentsRegistry } from '../state/useDocumentsRegistry';

const SCOPES = labelOptions({ general: 'Общие', counterparty: 'Контрагенты', hr: 'Кадровые' });
const LIFECYCLES = labelOptions({
  active: 'Активные',
  dismissed: 'Завершённые (кадры)',
  completed: 'Архив',
});
const TYPES = [...typeOptions(false), ...typeOptions(true)];

export function RegistryFilters({ m }: { m: DocumentsContext & DocumentsRegistry }) {
  const {
    registryFilters: filters,
    setRegistryFilters: setFilters,
    legalEntities,
    projects,
    counterparties,
  } = m;
  const employees = onlyIf(m.isManagerOrAbove, m.employees);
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
          display={nameIn(counterparties.items, m.registryCpFilter) || 'Выберите контрагента'}
          options={[NONE, ...optionsOf(counterparties.items)]}
          query={counterparties.query}
          onSelect={m.setRegistryCpFilter}
        />
      )}
      <Labelled label="Доп. фильтры listDocuments (как на вебе)">
        <ActionRow>
          <FilterChip
            name="Юрлицо"
            title="Фильтр: юрлицо"
            value={filters.legalEntityId}
            options={optionsOf(legalEntities.items)}
            query={legalEntities.query}
            onSelect={(legalEntityId) => setFilters({ legalEntityId })}
          />
          <FilterChip
            name="Тип документа"
            title="Фильтр: тип документа"
            value={filters.type}
            options={TYPES}
            onSelect={(type) => setFilters({ type })}
          />
          <FilterChip
            name="Проект"
            title="Фильтр: проект"
            value={filters.projectId}
            options={optionsOf(projects.items)}
            query={projects.query}
            onSelect={(projectId) => setFilters({ projectId })}
          />
          <FilterChip
            name="Сотрудник (кадры)"
            title="Фильтр: сотрудник"
            value={filters.employeeUserId}
            options={optionsOf(namedEmployees(employees.items))}
            query={employees.query}
            onOpen={m.loadEmployeeFilter}
            onSelect={(employeeUserId) => setFilters({ employeeUserId })}
          />
          <Chip
            title={`Только мои: ${filters.createdByMe ? 'да' : 'нет'}`}
            selected={filters.createdByMe}
            onPress={() => setFilters({ createdByMe: !filters.createdByMe })}
          />
          <RowAction icon={RotateCcw} title="Сбросить фильтры" onPress={m.resetRegistryFilters} />
        </ActionRow>
      </Labelled>
    </>
  );
}

type FilterChipProps = {
  name: string;
  title: string;
  value: string;
  options: PickerOption[];
  query?: LoadableQuery;
  onOpen?: () => void;
  onSelect: (id: string) => void;
};

function FilterChip({ name, title, value, options, query, onOpen, onSelect }: FilterChipProps) {
  const [isOpen, setOpen] = useState(false);
  const chosen = value ? (options.find(({ id }) => id === value)?.label ?? value) : '— все';
  return (
    <>
      <Chip
        title={`${name}: ${chosen}`}
        selected={value !== ''}
        onPress={() => {
          setOpen(true);
          onOpen?.();
        }}
      />
      {isOpen && (
        <TasksPickerModal
          visible
          title={title}
          options={[{ id: '', label: 'Все' }, ...options]}
          query={query}
          selectedId={value}
          onClose={() => setOpen(false)}
          onSelect={(id) => {
            setOpen(false);
            onSelect(id);
          }}
        />
      )}
    </>
  );
}
