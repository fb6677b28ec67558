import Building from 'lucide-react-native/icons/building';
import FolderKanban from 'lucide-react-native/icons/folder-kanban';
import Handshake from 'lucide-react-native/icons/handshake';
import Package from 'lucide-react-native/icons/package';
import Target from 'lucide-react-native/icons/target';
import Truck from 'lucide-react-native/icons/truck';
import { useModuleAccess } from '@/access/useModuleAccess';
import { TileGrid } from '@/components/controls/TileGrid';
import { ModuleGate } from '@/components/page/ModuleGate';
import { Page } from '@/components/page/Page';
import { useMobileShellNavigateToModule } from '@/navigation/useMobileShellNavigateToModule';

const CARDS = [
  {
    key: 'cp',
    title: 'Контрагенты',
    hint: 'Финансовый справочник',
    icon: Building,
    right: 'documents',
    screen: 'documents',
    params: { open: 'cp-registry' },
  },
  {
    key: 'leads',
    title: 'Лиды CRM',
    hint: 'Реестр лидов',
    icon: Target,
    right: 'crm',
    screen: 'documents',
    params: { open: 'leads-registry' },
  },
  {
    key: 'deals',
    title: 'Сделки',
    hint: 'Реестр сделок',
    icon: Handshake,
    right: 'deals',
    screen: 'deals',
    params: undefined,
  },
  {
    key: 'projects',
    title: 'Проекты',
    hint: 'Реестр проектов',
    icon: FolderKanban,
    right: 'projects',
    screen: 'projects',
    params: undefined,
  },
  {
    key: 'goods',
    title: 'Номенклатура',
    hint: 'Товары и услуги',
    icon: Package,
    right: 'inventory',
    screen: 'inventory',
    params: { openSection: 'products' },
  },
  {
    key: 'shipments',
    title: 'Отгрузки',
    hint: 'Реестр отгрузок',
    icon: Truck,
    right: 'inventory',
    screen: 'inventory',
    params: { openSection: 'shipments' },
  },
] as const;

export function DirectoriesScreen() {
  const { canReadModule, canWriteModule } = useModuleAccess();
  const openModule = useMobileShellNavigateToModule();
  const tiles = CARDS.map(({ right, screen, params, ...card }) => ({
    ...card,
    enabled: canReadModule(right),
    onPress: () => openModule(screen, params, { push: true }),
  }));
  return (
    <ModuleGate canRead="directories" noAccessText="Нет доступа к разделу «Справочники».">
      <Page
        title="Справочники"
        subtitle="Выберите карточку — откроется один реестр, без списка-гармошки."
        readOnly={!canWriteModule('directories') && 'Справочники'}
      >
        <TileGrid tiles={tiles} />
      </Page>
    </ModuleGate>
  );
}
