import SearchX from 'lucide-react-native/icons/search-x';
import { type DocumentRegistryScope, searchDocuments } from '@/api/documentsApi';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { FormText } from '@/components/fields/FormFields';
import { ListState } from '@/components/lists/ListState';
import { SectionRows } from '@/components/lists/SectionRows';
import { useList } from '@/data/useList';
import { type Form, useFormSelector } from '@/data/useRecordForm';
import { refresh } from '@/lib/queryClient';
import { documentKeys } from '../documentKeys';
import { matchRegistryScope } from '../documentRegistryScope';
import { type DocumentRowActions, SearchResultRow } from './DocumentRow';

type Props = {
  form: Form<{ text: string }>;
  scope: DocumentRegistryScope;
  actions: DocumentRowActions;
};

/** The query lives here, so that typing doesn't re-render the registry. */
export function RegistrySearch({ form, scope, actions }: Props) {
  const text = useFormSelector(form, (fields) => fields.text.trim());
  const queryKey = documentKeys.search(text);
  const { items, query } = useList(
    { queryKey, queryFn: () => searchDocuments(text, 30, 0) },
    text !== '',
  );
  const found = items.filter((document) => matchRegistryScope(document, scope));
  return (
    <>
      <FormText
        form={form}
        name="text"
        label="Поиск по смыслу"
        placeholder="Полнотекстовый поиск…"
        returnKeyType="search"
        right={<Button variant="quiet" title="Искать" onPress={() => refresh(queryKey)} />}
      />
      {text !== '' && (
        <>
          <AppText kind="strong" accessibilityRole="header">
            Результаты поиска
          </AppText>
          <ListState
            query={query}
            isEmpty={found.length === 0}
            emptyText="Ничего не найдено в этом разделе."
            emptyIcon={SearchX}
          >
            <SectionRows
              data={found}
              renderRow={(document) => <SearchResultRow {...actions} item={document} />}
            />
          </ListState>
        </>
      )}
    </>
  );
}
