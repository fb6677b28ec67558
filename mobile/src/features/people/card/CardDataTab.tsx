import { ROLES_IN_COMPANY } from '@/access/moduleAccess';
import { ChipRow } from '@/components/controls/Chips';
import { FormChips, FormText } from '@/components/fields/FormFields';
import { Labelled } from '@/components/fields/Labelled';
import { Card } from '@/components/layout/Card';
import { MemberTrainingSectionsPanelMobile } from '@/features/training/MemberTrainingSectionsPanelMobile';
import { RightsLoading } from '../access/RightsLoading';
import { employeesOf, FormOptionChips, OptionChips } from '../OptionChips';
import { EMPLOYEE_STATUS_CHOICES } from '../peopleConstants';
import { RightsEditor } from '../RightsEditor';
import { roleChips } from '../roles';
import type { PeopleDirectory } from '../usePeopleDirectory';
import type { PeopleRestState } from '../usePeopleRestState';
import { CardActions } from './CardActions';
import { CardPersonFields } from './CardPersonFields';
import { CardPositionField } from './CardPositionField';
import { CARD_LABELS } from './cardFields';

const CARD_ROLES = roleChips(ROLES_IN_COMPANY);
const INVITE_ROLES = roleChips(['employee', 'viewer', 'manager', 'admin'] as const);

export function CardDataTab({ s, r }: { s: PeopleDirectory; r: PeopleRestState }) {
  const { cardForm: form, newEmployeeUserId: userId } = r;
  // A successful save empties the form, and would take along what was typed meanwhile.
  const editable = !r.upsertNewEmployeeM.isPending;
  return (
    <>
      <Card>
        <OptionChips
          label="Выберите учётку из списка профилей"
          {...employeesOf(s)}
          value={userId}
          onChange={r.setNewEmployeeUserId}
        />
        <CardPersonFields form={form} editable={editable} />
      </Card>
      {userId !== '' && <MemberTrainingSectionsPanelMobile userId={userId} />}
      <Card>
        <Labelled label="Роль в компании (с карточкой)">
          <ChipRow
            options={CARD_ROLES}
            value={r.employeeCardRoleInCompany}
            onChange={r.setEmployeeCardRoleInCompany}
          />
        </Labelled>
        <Labelled label="Роль в приглашении">
          <ChipRow
            options={INVITE_ROLES}
            value={r.newEmployeeInviteRole}
            onChange={r.setNewEmployeeInviteRole}
          />
        </Labelled>
      </Card>
      <Card>
        <CardPositionField s={s} form={form} />
        <Labelled label="Статус">
          <FormChips form={form} name="newEmployeeStatus" options={EMPLOYEE_STATUS_CHOICES} />
        </Labelled>
        <FormText
          multiline
          form={form}
          name="newEmployeeQuestionnaireText"
          placeholder={CARD_LABELS.newEmployeeQuestionnaireText}
          editable={editable}
        />
        <FormOptionChips
          form={form}
          name="newEmployeeLegalEntityId"
          label="Юрлицо работодателя"
          options={s.legalEntitiesList.map(({ id, name }) => ({ id, label: name || 'ЮЛ' }))}
          query={s.legalEntitiesQ}
        />
      </Card>
      {r.showCompanyModuleMatrix && (
        <Card title="Доступ по модулям (карточка)">
          {r.areRightsKnown ? (
            <RightsEditor
              form={form}
              name="companyModuleAccessDraft"
              readOnlyWrites={r.employeeCardRoleInCompany === 'viewer' || !s.canWritePeople}
            />
          ) : (
            <RightsLoading query={r.cardRightsQ} />
          )}
        </Card>
      )}
      {r.showInviteOnlyModuleMatrix && (
        <Card title="Доступ по модулям (приглашение)">
          <RightsEditor
            form={r.inviteForm}
            name="inviteModuleAccessDraft"
            readOnlyWrites={r.newEmployeeInviteRole === 'viewer' || !s.canWritePeople}
          />
        </Card>
      )}
      <CardActions r={r} canWrite={s.canWritePeople} />
    </>
  );
}
