import Upload from 'lucide-react-native/icons/upload';
import { Button } from '@/components/controls/Button';
import { AppText } from '@/components/display/AppText';
import { NONE, namedOptions } from '@/components/fields/namedOptions';
import { SelectField } from '@/components/fields/SelectField';
import { Card } from '@/components/layout/Card';
import { AppModal } from '@/components/modals/AppModal';
import { ModalBar } from '@/components/modals/ModalBar';
import { Page } from '@/components/page/Page';
import type { useCounterparties } from '@/data/directories';
import { USER_UPLOAD_HINT_SHORT } from '@/files/userUpload';

type ImportModalProps = {
  visible: boolean;
  onClose: () => void;
  counterpartyId: string;
  counterparties: ReturnType<typeof useCounterparties>;
  onCounterpartyChange: (id: string) => void;
  /** Picks the file and sends it. */
  onImport: () => void;
  isPending: boolean;
};

const TITLE = 'Подгрузить отгрузку';

export function ExternalShipmentImportModal({
  visible,
  onClose,
  counterpartyId,
  counterparties,
  onCounterpartyChange,
  onImport,
  isPending,
}: ImportModalProps) {
  const options = [NONE, ...namedOptions(counterparties.items)];
  return (
    <AppModal visible={visible} onClose={onClose} animation="slide" label={TITLE}>
      <ModalBar title={TITLE} onClose={onClose} />
      <Page>
        <Card>
          <AppText kind="second" tone="textSecondary">
            {`Загрузите УПД, счёт или PDF. Система создаст внешний черновик отгрузки для сопоставления с номенклатурой склада. ${USER_UPLOAD_HINT_SHORT}`}
          </AppText>
          <SelectField
            caption="Контрагент"
            value={counterpartyId}
            display={counterpartyId ? undefined : 'Выберите…'}
            query={counterparties.query}
            options={options}
            disabled={isPending}
            onSelect={onCounterpartyChange}
          />
          <Button
            main
            icon={Upload}
            title="Выбрать файл"
            busy={isPending}
            disabled={!counterpartyId}
            onPress={onImport}
          />
        </Card>
      </Page>
    </AppModal>
  );
}
