import CornerDownRight from 'lucide-react-native/icons/corner-down-right';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash';
import { View } from 'react-native';
import type { CategorizationRule } from '@/api/integrations';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { IconHeading } from '@/components/display/IconHeading';
import { Pill } from '@/components/display/Pill';
import { CardPart } from '@/components/layout/CardPart';
import { labelOf } from '@/format/labelOf';
import { nameIn } from '@/format/nameIn';
import { askToDelete } from '@/toast/systemAlert';
import {
  ALL_LEGAL_ENTITIES,
  CONNECTION_ACCOUNT,
  DIRECTION_SCOPE_LABEL,
  itemLabel,
  MATCH_MODE_LABEL,
} from './categorizationRuleDraft';
import { RuleFormFieldsMobile } from './RuleFormFieldsMobile';
import type { RulesState } from './useCategorizationRules';

type Props = { rule: CategorizationRule; s: RulesState; canWrite: boolean };

export function RuleCard({ rule, s, canWrite }: Props) {
  const { id, directionScope } = rule;
  const item = s.items.find((one) => one.id === rule.itemId);
  const legalEntity = nameIn(s.legalEntities, rule.legalEntityId) || ALL_LEGAL_ENTITIES;
  const isLocked = !canWrite || s.updateM.isPending || s.deleteM.isPending;
  const confirmDelete = () =>
    askToDelete(
      'Удалить правило?',
      'Автокатегоризация перестанет применяться к новым операциям.',
      () => s.deleteM.mutate(id),
    );
  return (
    <CardPart>
      <ActionRow>
        <Pill text={`Приоритет ${rule.priority ?? 0}`} tone="accent" />
        <AppText kind="caption" tone="textMuted">
          {`${legalEntity} · ${labelOf(DIRECTION_SCOPE_LABEL, directionScope)}`}
        </AppText>
      </ActionRow>
      <View>
        <AppText kind="caption" tone="textMuted">
          {labelOf(MATCH_MODE_LABEL, rule.matchMode)}
        </AppText>
        <AppText kind="cardTitle">{rule.matchSubstring}</AppText>
      </View>
      <IconHeading
        icon={CornerDownRight}
        title={item ? itemLabel(item, directionScope === 'both') : rule.itemId}
        subtitle={nameIn(s.accounts, rule.accountId) || CONNECTION_ACCOUNT}
      />
      <ActionRow>
        <Button
          small
          variant="quiet"
          icon={Pencil}
          title="Редактировать"
          disabled={isLocked}
          onPress={() => s.startEditing(id)}
        />
        <Button
          small
          variant="quietDanger"
          icon={Trash}
          title="Удалить"
          busy={s.deleteM.isRunning(id)}
          disabled={isLocked}
          onPress={confirmDelete}
        />
      </ActionRow>
      {s.editedId === id && <EditRuleFormMobile rule={rule} s={s} canWrite={canWrite} />}
    </CardPart>
  );
}

function EditRuleFormMobile({ rule, s, canWrite }: Props) {
  const { legalEntities, accounts, items, updateM } = s;
  const disabled = !canWrite || updateM.isPending;
  return (
    <>
      <RuleFormFieldsMobile
        form={s.editedRule}
        legalEntities={legalEntities}
        accounts={accounts}
        items={items}
        disabled={disabled}
      />
      <ActionRow>
        <Button
          title={updateM.isPending ? 'Сохранение…' : 'Сохранить'}
          busy={updateM.isPending}
          disabled={disabled}
          onPress={() => updateM.mutate(rule)}
        />
        <Button variant="outline" title="Отмена" disabled={disabled} onPress={s.closeEditor} />
      </ActionRow>
    </>
  );
}
