import ListIcon from 'lucide-react-native/icons/list';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { StyleSheet, View } from 'react-native';
import type { MoneyItem } from '@/api/money/items';
import { RowAction, RowActions } from '@/components/controls/RowActions';
import { useRoomForIcons } from '@/components/controls/useRoomForIcons';
import { AppText } from '@/components/display/AppText';
import { FormText } from '@/components/fields/FormFields';
import { useFormSelector } from '@/data/useRecordForm';
import { useIsChanging } from '@/data/writes';
import { formatMoneyRuRub } from '@/format/moneyUtils';
import { space, tabular } from '@/theme/scale';
import { useAppTheme } from '@/theme/ThemeProvider';
import { themedStyles } from '@/theme/themedStyles';
import { askToDelete } from '@/toast/systemAlert';
import { AiBadge } from '../AiBadge';
import { operationRow } from '../operations/operationRow';
import type { ArticleForms } from '../state/useArticleForms';
import type { MoneyOperations } from '../state/useMoneyOperations';
import type { MoneyRights } from '../state/useMoneyRights';

export type ArticleCardProps = {
  item: MoneyItem;
  isFirst: boolean;
  s: MoneyRights & MoneyOperations & ArticleForms;
};

/** An article with its sum for the period. */
export function ArticleCard({ item, isFirst, s }: ArticleCardProps) {
  const { colors } = useAppTheme();
  const { id, name, source } = item;
  const { renamedItem, deleteItemAiM } = s;
  const { count, amount } = s.itemStats.get(id) ?? { count: 0, amount: 0 };
  const isRenamed = s.renamedItemId === id;
  const isChanging = useIsChanging(['article', id]);
  // Renaming adds a fourth action, and four fit in one line only without icons.
  const hasIcons = useRoomForIcons() && !isRenamed;
  const remove = () =>
    askToDelete('Удалить статью?', 'Только если нет операций по статье.', () =>
      deleteItemAiM.mutate(id),
    );
  return (
    <View style={[styles.article, !isFirst && stylesOf(colors).line]}>
      <View style={operationRow.line}>
        <View style={operationRow.grow}>
          {isRenamed ? (
            <FormText
              autoFocus
              form={renamedItem}
              name="name"
              placeholder="Название статьи"
              onSubmitEditing={() => renamedItem.getValues().name.trim() && s.updateItemM.mutate()}
            />
          ) : (
            <AppText kind="strong">{name}</AppText>
          )}
        </View>
        {source === 'ai' && <AiBadge />}
      </View>
      <AppText kind="second" tone="textSecondary" style={tabular}>
        {s.operationsPreviewQ.data === undefined || s.operationsPreviewQ.isPlaceholderData
          ? 'Операций за период: — • Сумма: —'
          : `Операций за период: ${count} • Сумма: ${formatMoneyRuRub(amount)}`}
      </AppText>
      <RowActions>
        <RowAction
          icon={hasIcons ? ListIcon : undefined}
          title="Детализация"
          onPress={() => s.setDrilldownItemId(id)}
        />
        {s.canManageMoney && !isRenamed && (
          <RowAction
            icon={hasIcons ? Pencil : undefined}
            title="Переименовать"
            onPress={() => s.startRenameItem(item)}
          />
        )}
        {s.canManageMoney && isRenamed && <RenameActions s={s} />}
        {s.canManageMoney && (
          <RowAction
            icon={hasIcons ? Trash2 : undefined}
            danger
            title="Удалить"
            disabled={isChanging}
            onPress={remove}
          />
        )}
      </RowActions>
    </View>
  );
}

function RenameActions({ s }: { s: ArticleForms }) {
  const isBlank = useFormSelector(s.renamedItem, ({ name }) => name.trim() === '');
  return (
    <>
      <RowAction
        title="Сохранить"
        disabled={isBlank || s.updateItemM.isPending}
        onPress={() => s.updateItemM.mutate()}
      />
      <RowAction title="Отмена" onPress={s.stopRenameItem} />
    </>
  );
}

const styles = StyleSheet.create({ article: { gap: space.xs } });

const stylesOf = themedStyles((colors) => ({
  line: { borderTopWidth: 1, borderColor: colors.border, paddingTop: space.m },
}));
