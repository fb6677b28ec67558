import KeyRound from 'lucide-react-native/icons/key-round';
import Power from 'lucide-react-native/icons/power';
import PowerOff from 'lucide-react-native/icons/power-off';
import Printer from 'lucide-react-native/icons/printer';
import type { FiscalConnection } from '@/api/fiscalApi';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { IconHeading } from '@/components/display/IconHeading';
import { FormSecret } from '@/components/fields/FormFields';
import type { FiscalConnectionsState } from './useFiscalConnections';

type Props = { connection: FiscalConnection; s: FiscalConnectionsState };

export function FiscalConnectionCard({ connection, s }: Props) {
  const { id, status, keyVersion, hasActiveKey, hasNextKey } = connection;
  const { patchM, rotateM } = s;
  const facts = [
    `Юрлицо: ${s.legalEntity.nameOf(connection.legalEntityId)} · Статус=${status}`,
    `версия ключа=${keyVersion ?? '—'}`,
    `активный=${Boolean(hasActiveKey)}`,
    `следующий=${Boolean(hasNextKey)}`,
  ];
  const sets = (next: 'active' | 'disabled') => ({
    small: true,
    busy: patchM.running.some((change) => change.id === id && change.status === next),
    disabled: patchM.isPending,
    onPress: () => patchM.mutate({ id, status: next }),
  });
  return (
    <>
      <IconHeading
        icon={Printer}
        title={`${connection.provider} / ${connection.providerCompanyRef}`}
        subtitle={facts.join(', ')}
      />
      {s.canWrite && (
        <>
          <ActionRow>
            <Button variant="quiet" icon={Power} title="Активировать" {...sets('active')} />
            <Button variant="quietDanger" icon={PowerOff} title="Отключить" {...sets('disabled')} />
          </ActionRow>
          <FormSecret form={s.rotateKeyByConn} name={id} placeholder="Новый ключ" />
          <Button
            wide
            small
            variant="outline"
            icon={KeyRound}
            title="Обновить ключ"
            busy={rotateM.isRunning(id)}
            disabled={rotateM.isPending}
            onPress={() => rotateM.mutate(id)}
          />
        </>
      )}
    </>
  );
}
