import Check from 'lucide-react-native/icons/check';
import ListIcon from 'lucide-react-native/icons/list';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import X from 'lucide-react-native/icons/x';
import { StyleSheet, View } from 'react-native';
import type { MoneyItem } from '../../api/money/items';
import { AppText } from '../../components/AppText';
import { Field } from '../../components/Field';
import { systemAlert } from '../../components/systemAlert';
import { formatMoneyRuRub } from '../../format/moneyUtils';
import { space, tabular } from '../../theme/scale';
import { useAppTheme } from '../../theme/ThemeProvider';
import { themedStyles } from '../../theme/themedStyles';
import { AiBadge } from './AiBadge';
import { operationRow } from './operationRow';
import { RowAction, RowActions } from './RowActions';
import type { MoneyScreenState } from './useMoneyScreenState';

type ArticleCardProps = {
  item: MoneyItem;
  isFirst: boolean;
  s: Pick<
    MoneyScreenState,
    | 'itemStats'
    | 'canWriteFinance'
    | 'canDeleteMoneyOp'
    | 'renameItemDraft'
    | 'setRenameItemDraft'
    | 'updateItemM'
    | 'deleteItemAiM'
    | 'setDrilldownItemId'
  >;
};

/** An article with its sum for the period. */
export function ArticleCard({ item, isFirst, s }: ArticleCardProps) {
  const { colors } = useAppTheme();
  const { id, name, source } = item;
  const { count, amount } = s.itemStats.get(id) ?? { count: 0, amount: 0 };
  const mayChange = s.canDeleteMoneyOp && s.canWriteFinance;
  const draft = s.renameItemDraft?.id === id ? s.renameItemDraft.name : null;
  const newName = draft?.trim() ?? '';
  const save = () => {
    if (newName && !s.updateItemM.isPending) s.updateItemM.mutate({ id, name: newName });
  };
  return (
    <View style={[styles.article, !isFirst && stylesOf(colors).line]}>
      <View style={operationRow.line}>
        {draft === null ? (
          <AppText kind="strong" style={operationRow.grow}>
            {name}
          </AppText>
        ) : (
          <View style={operationRow.grow}>
            <Field
              autoFocus
              placeholder="Название статьи"
              value={draft}
              onChangeText={(text) => s.setRenameItemDraft({ id, name: text })}
              onSubmitEditing={save}
            />
          </View>
        )}
        {source === 'ai' && <AiBadge />}
      </View>
      <AppText kind="second" tone="textSecondary" style={tabular}>
        {`Операций за период: ${count} • Сумма: ${formatMoneyRuRub(amount)}`}
      </AppText>
      <RowActions>
        <RowAction icon={ListIcon} title="Детализация" onPress={() => s.setDrilldownItemId(id)} />
        {mayChange && draft === null && (
          <RowAction
            icon={Pencil}
            title="Переименовать"
            onPress={() => s.setRenameItemDraft({ id, name })}
          />
        )}
        {mayChange && draft !== null && (
          <>
            <RowAction
              icon={Check}
              title="Сохранить"
              disabled={!newName || s.updateItemM.isPending}
              onPress={save}
            />
            <RowAction icon={X} title="Отмена" onPress={() => s.setRenameItemDraft(null)} />
          </>
        )}
        {mayChange && (
          <RowAction
            icon={Trash2}
            danger
            title="Удалить"
            onPress={() =>
              systemAlert('Удалить статью?', 'Только если нет операций по статье.', [
                { text: 'Отмена', style: 'cancel' },
                {
                  text: 'Удалить',
                  style: 'destructive',
                  onPress: () => s.deleteItemAiM.mutate(id),
                },
              ])
            }
          />
        )}
      </RowActions>
    </View>
  );
}

const styles = StyleSheet.create({ article: { gap: space.xs } });

const stylesOf = themedStyles((colors) => ({
  line: { borderTopWidth: 1, borderColor: colors.border, paddingTop: space.m },
}));
