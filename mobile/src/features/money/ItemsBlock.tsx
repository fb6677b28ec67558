import { StyleSheet, View } from 'react-native';
import type { MoneyItem } from '../../api/money/items';
import { AppText } from '../../components/AppText';
import { Button } from '../../components/Button';
import { Card } from '../../components/Card';
import { CollapsibleSection } from '../../components/CollapsibleSection';
import { Field } from '../../components/Field';
import { Segmented } from '../../components/Segmented';
import { space } from '../../theme/scale';
import { useAppTheme } from '../../theme/ThemeProvider';
import { ArticleCard } from './ArticleCard';
import { OPERATION_TYPES } from './operationTypes';
import type { MoneyScreenState } from './useMoneyScreenState';

/** The company's articles of income and expense, with what each came to in the period. */
export function ItemsBlock({ s }: { s: MoneyScreenState }) {
  return (
    <View style={styles.block}>
      <Card title="Настройки статей">{s.isOwnerOrAdmin && <NewArticleForm s={s} />}</Card>
      <Articles title="Приходы" s={s} head={s.incomeItemsHead} tail={s.incomeItemsTail} />
      <Articles title="Расходы" s={s} head={s.expenseItemsHead} tail={s.expenseItemsTail} />
    </View>
  );
}

function NewArticleForm({ s }: { s: MoneyScreenState }) {
  return (
    <>
      <Field placeholder="Название статьи" value={s.itemName} onChangeText={s.setItemName} />
      <Segmented options={OPERATION_TYPES} value={s.itemType} onChange={s.setItemType} />
      <Button
        title="Создать статью"
        busy={s.createItemM.isPending}
        disabled={!s.canWriteFinance || s.itemName === ''}
        onPress={() => s.createItemM.mutate()}
      />
    </>
  );
}

type ArticlesProps = { title: string; s: MoneyScreenState; head: MoneyItem[]; tail: MoneyItem[] };

function Articles({ title, s, head, tail }: ArticlesProps) {
  const { colors } = useAppTheme();
  const cards = (items: MoneyItem[]) =>
    items.map((item, index) => (
      <ArticleCard key={item.id} item={item} isFirst={index === 0} s={s} />
    ));
  return (
    <>
      <Card>
        <AppText kind="cardTitle" accessibilityRole="header">
          {title}
        </AppText>
        {cards(head)}
      </Card>
      {tail.length > 0 && (
        <CollapsibleSection
          forceCollapsible
          title={`Показать ещё (${tail.length})`}
          colors={colors}
        >
          {cards(tail)}
        </CollapsibleSection>
      )}
    </>
  );
}

const styles = StyleSheet.create({ block: { gap: space.m } });
