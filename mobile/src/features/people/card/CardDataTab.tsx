import { ROLES_IN_COMPANY } from '@/access/moduleAccess';
import { ChipRow } from '@/components/controls/Chips';
import { Hint } from '@/components/display/Hint';
import { FormChips, FormText } from '@/components/fields/FormFields';
import { Labelled } from '@/components/fields/Labelled';
import { Card } from '@/components/layout/Card';
import { useFormValue } from '@/data/useRecordForm';
import { MemberTrainingSectionsPanelMobile } from '@/features/training/MemberTrainingSectionsPanelMobile';
import { EXCLUDED_TEXT, RightsLoading } from '../access/RightsLoading';
import { employeesOf, FormOptionChips, OptionChips } from '../OptionChips';
import { EMPLOYEE_STATUS_CHOICES } from '../peopleConstants';
import { RightsEditor } from '../RightsEditor';
import { roleChips } from '../roles';
import type { PeopleDirectory } from '../usePeopleDirectory';
import { CardActions } from './CardActions';
import { CardPersonFields } from './CardPersonFields';
import { CardPositionField } from './CardPositionField';
import { CARD_LABELS } from './cardFields';
import type { EmployeeCardForm } from './useEmployeeCardForm';
import type { Invitation } from './useInvitation';

const CARD_ROLES = roleChips(ROLES_IN_COMPANY);
const INVITE_ROLES = roleChips(['employee', 'viewer', 'manager', 'admin'] as const);

type CardDataTabProps = { s: PeopleDirectory; card: EmployeeCardForm; invitation: Invitation };

export function CardDataTab({ s, card, invitation }: CardDataTabProps) {
  const { cardForm: form, accessForm, newEmployeeUserId: userId, isExcluded } = card;
  const cardRole = useFormValue(accessForm, 'draftRole');
  // A successful save empties the form, and would take along what was changed meanwhile.
  const isLocked = card.isSaving;
  return (
    <>
      <Card>
        <OptionChips
          label="Выберите учётку из списка профилей"
          {...employeesOf(s)}
          disabled={isLocked}
          value={userId}
          onChange={card.setNewEmployeeUserId}
        />
        <CardPersonFields form={form} editable={!isLocked} />
      </Card>
      {userId !== '' && <MemberTrainingSectionsPanelMobile userId={userId} />}
      <Card>
        <Labelled label="Роль в компании (с карточкой)">
          <FormChips
            form={accessForm}
            name="draftRole"
            options={CARD_ROLES}
            disabled={isLocked || isExcluded}
          />
        </Labelled>
        {isExcluded && <Hint>{EXCLUDED_TEXT}</Hint>}
        <Labelled label="Роль в приглашении">
          <ChipRow
            options={INVITE_ROLES}
            value={invitation.newEmployeeInviteRole}
            onChange={invitation.setNewEmployeeInviteRole}
          />
        </Labelled>
      </Card>
      <Card>
        <CardPositionField s={s} form={form} disabled={isLocked} />
        <Labelled label="Статус">
          <FormChips
            form={form}
            name="newEmployeeStatus"
            options={EMPLOYEE_STATUS_CHOICES}
            disabled={isLocked}
          />
        </Labelled>
        <FormText
          multiline
          form={form}
          name="newEmployeeQuestionnaireText"
          placeholder={CARD_LABELS.newEmployeeQuestionnaireText}
          editable={!isLocked}
        />
        <FormOptionChips
          form={form}
          name="newEmployeeLegalEntityId"
          label="Юрлицо работодателя"
          options={s.legalEntitiesList.map(({ id, name }) => ({ id, label: name || 'ЮЛ' }))}
          query={s.legalEntitiesQ}
          disabled={isLocked}
        />
      </Card>
      {(invitation.showCompanyModuleMatrix || !card.areRightsKnown) && (
        <Card title="Доступ по модулям (карточка)">
          {card.areRightsKnown ? (
            <RightsEditor
              form={accessForm}
              name="draftAccess"
              readOnlyWrites={cardRole === 'viewer' || !s.canWritePeople}
              disabled={isLocked}
            />
          ) : (
            <RightsLoading query={card.memberAccessQ} />
          )}
        </Card>
      )}
      {invitation.showInviteOnlyModuleMatrix && (
        <Card title="Доступ по модулям (приглашение)">
          <RightsEditor
            form={invitation.inviteForm}
            name="inviteModuleAccessDraft"
            readOnlyWrites={invitation.newEmployeeInviteRole === 'viewer' || !s.canWritePeople}
          />
        </Card>
      )}
      <CardActions card={card} invitation={invitation} canWrite={s.canWritePeople} />
    </>
  );
}
