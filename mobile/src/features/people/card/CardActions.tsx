import Copy from 'lucide-react-native/icons/copy';
import Paperclip from 'lucide-react-native/icons/paperclip';
import ScanText from 'lucide-react-native/icons/scan-text';
import UserPlus from 'lucide-react-native/icons/user-plus';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { ErrorText } from '@/components/display/ErrorText';
import { Card } from '@/components/layout/Card';
import { useAction } from '@/data/useAction';
import { useFormSelector } from '@/data/useRecordForm';
import { copyText } from '@/platform/clipboard';
import { openExternalLink } from '@/platform/externalLink';
import { notifyInfo } from '@/toast';
import type { PeopleRestState } from '../usePeopleRestState';
import { areNumbersValid, isPassportValid } from './cardFields';

export function CardActions({ r, canWrite }: { r: PeopleRestState; canWrite: boolean }) {
  const { cardForm: form, upsertNewEmployeeM: saveM } = r;
  const numbersOk = useFormSelector(form, areNumbersValid);
  const passportOk = useFormSelector(form, isPassportValid);
  const hasEmployer = useFormSelector(form, (values) => values.newEmployeeLegalEntityId !== '');
  const hasEmail = useFormSelector(form, (values) => values.newEmployeeEmail.trim() !== '');
  const isFilled = r.newEmployeeUserId !== '' && hasEmployer && numbersOk && passportOk;
  const canSave = canWrite && isFilled && r.areRightsKnown;
  return (
    <>
      <Button
        wide
        variant="outline"
        icon={ScanText}
        title="OCR из файла"
        busy={r.ocrAutofillEmployeeM.isPending}
        disabled={!canWrite}
        onPress={() => r.ocrAutofillEmployeeM.mutate()}
      />
      {!numbersOk && (
        <ErrorText text="Проверьте СНИЛС (11 цифр) и ИНН (10 или 12 цифр), если заполнены." />
      )}
      {!passportOk && (
        <ErrorText text="Паспорт: серия 2–16 символов, номер 4–16 цифр, дата YYYY-MM-DD." />
      )}
      {!hasEmployer && (
        <ErrorText text="Выберите юрлицо работодателя — без него применение документов недоступно." />
      )}
      <Button
        main
        title={saveM.isPending ? 'Сохранение…' : 'Создать / обновить карточку'}
        busy={saveM.isPending}
        disabled={!canSave}
        onPress={() => saveM.mutate([])}
      />
      <Button
        wide
        variant="outline"
        icon={Paperclip}
        title="Выбрать сканы и сохранить"
        disabled={!canSave || saveM.isPending}
        onPress={r.pickAndSaveEmployeeCard}
      />
      <Button
        wide
        variant="outline"
        icon={UserPlus}
        title="Создать приглашение"
        busy={r.createInviteM.isPending}
        disabled={!canWrite || !hasEmail || r.isInviteWaiting}
        onPress={() => r.createInviteM.mutate()}
      />
      {r.latestInviteLink !== '' && <InviteLink link={r.latestInviteLink} />}
    </>
  );
}

function InviteLink({ link }: { link: string }) {
  const copyM = useAction(async () => {
    await copyText(link);
    notifyInfo('Ссылка скопирована в буфер обмена');
  });
  return (
    <Card>
      <AppText
        accessibilityRole="link"
        tone="brand600"
        numberOfLines={3}
        onPress={() => openExternalLink(link)}
      >
        {link}
      </AppText>
      <Button
        wide
        variant="outline"
        icon={Copy}
        title="Копировать ссылку"
        onPress={() => copyM.mutate()}
      />
    </Card>
  );
}
