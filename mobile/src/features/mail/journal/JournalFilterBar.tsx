import { StyleSheet, View } from 'react-native';
import { ChipRow } from '@/components/controls/Chips';
import { Field } from '@/components/fields/Field';
import { labelOptions } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { space } from '@/theme/scale';
import type { JournalFilters } from './useJournalFilters';

const DIRECTIONS = labelOptions({ all: 'Все', outbound: 'Исходящие', inbound: 'Входящие' });

const SCOPES = labelOptions({ all: 'Все сотрудники', mine: 'Только мои' });

const EMPLOYEE_PICKERS = [
  { name: 'authorUserId', caption: 'Исходящие от сотрудника', nobody: 'Все отправители' },
  { name: 'mailboxUserId', caption: 'Загрузить входящие с ящика', nobody: 'Мой ящик' },
] as const;

export function JournalFilterBar({ filters }: { filters: JournalFilters }) {
  const { values, set, isAdmin, employeeOptions, employeesQ } = filters;
  const isUnknown = (id: string) => id !== '' && !employeeOptions.some((one) => one.id === id);
  return (
    <View style={styles.bar}>
      <ChipRow
        scroll
        options={DIRECTIONS}
        value={values.direction}
        onChange={(direction) => set({ direction })}
      />
      <View style={styles.period}>
        <View style={styles.from}>
          <Field
            placeholder="Период с (ГГГГ-ММ-ДД)"
            value={values.from}
            onChangeText={(from) => set({ from })}
          />
        </View>
        <View style={styles.to}>
          <Field placeholder="по" value={values.to} onChangeText={(to) => set({ to })} />
        </View>
      </View>
      {isAdmin && (
        <ChipRow
          options={SCOPES}
          value={values.scope}
          onChange={(scope) =>
            set(scope === 'mine' ? { scope, authorUserId: '', mailboxUserId: '' } : { scope })
          }
        />
      )}
      {isAdmin &&
        values.scope === 'all' &&
        EMPLOYEE_PICKERS.map(({ name, caption, nobody }) => (
          <SelectField
            key={name}
            caption={caption}
            value={values[name]}
            display={isUnknown(values[name]) ? 'Сотрудник' : undefined}
            options={[{ id: '', label: nobody }, ...employeeOptions]}
            query={employeesQ}
            onSelect={(id) => set({ [name]: id })}
          />
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { gap: space.m },
  period: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  from: { flexGrow: 1, flexBasis: 204 },
  to: { flexGrow: 1, flexBasis: 116 },
});
