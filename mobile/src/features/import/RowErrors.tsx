import { StyleSheet } from 'react-native';
import type { ImportParseOutcome } from '@/api/importApi';
import { AppText } from '@/components/display/AppText';
import { CardPart } from '@/components/layout/CardPart';
import { BoundedVerticalList } from '@/components/lists/BoundedVerticalList';
import { space } from '@/theme/scale';

type RowError = ImportParseOutcome['errors'][number];

const renderError = ({ item: { row, column, message } }: { item: RowError }) => (
  <AppText kind="second" tone="dangerText" style={styles.error}>
    {`Стр. ${row}${column ? ` (${column})` : ''}: ${message}`}
  </AppText>
);

/** Virtualised, because a wrong column makes an error in every row of the file. */
export function RowErrors({ errors }: { errors: readonly RowError[] }) {
  if (errors.length === 0) return null;
  return (
    <CardPart title="Ошибки по строкам">
      <BoundedVerticalList
        maxHeight={320}
        data={errors}
        keyExtractor={(_, index) => String(index)}
        renderItem={renderError}
      />
    </CardPart>
  );
}

const styles = StyleSheet.create({ error: { paddingVertical: space.m } });
