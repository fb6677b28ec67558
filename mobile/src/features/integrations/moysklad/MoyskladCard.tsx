import Boxes from 'lucide-react-native/icons/boxes';
import Clock from 'lucide-react-native/icons/clock';
import Power from 'lucide-react-native/icons/power';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import Trash from 'lucide-react-native/icons/trash';
import type { MoyskladConnection } from '@/api/integrations';
import { ActionRow } from '@/components/controls/ActionRow';
import { Button } from '@/components/controls/Button';
import { ErrorText } from '@/components/display/ErrorText';
import { IconHeading } from '@/components/display/IconHeading';
import { Pill } from '@/components/display/Pill';
import { formatSyncTime } from '../integrationLabels';
import type { MoyskladState } from './useMoyskladConnections';

type Props = { connection: MoyskladConnection; s: MoyskladState; canWrite: boolean };

export function MoyskladCard({ connection, s, canWrite }: Props) {
  const isActive = connection.status === 'active';
  const runs = (action: MoyskladState['verifyM'], isAllowed = true) => ({
    small: true,
    busy: action.isRunning(connection),
    disabled: !canWrite || !isAllowed || action.isPending,
    onPress: () => action.mutate(connection),
  });
  return (
    <>
      <IconHeading
        icon={Boxes}
        title={s.legalEntity.nameOf(connection.legalEntityId)}
        subtitle={`Синк: ${formatSyncTime(connection.lastSyncFinishedAt)}`}
        right={
          <Pill text={`Статус: ${connection.status}`} tone={isActive ? 'accent' : 'neutral'} />
        }
      />
      <ActionRow>
        <Button
          variant="quiet"
          icon={ShieldCheck}
          title="Проверить"
          {...runs(s.verifyM, connection.hasToken === true)}
        />
        <Button variant="quiet" icon={Clock} title="В очередь" {...runs(s.enqueueM, isActive)} />
        <Button variant="quiet" icon={RefreshCw} title="Сейчас" {...runs(s.syncNowM, isActive)} />
        <Button
          variant="quiet"
          icon={Power}
          title={isActive ? 'Выкл' : 'Актив.'}
          {...runs(s.switchM)}
        />
        <Button variant="quietDanger" icon={Trash} title="Удалить" {...runs(s.deleteM)} />
      </ActionRow>
      <ErrorText text={connection.lastSyncError} />
    </>
  );
}
