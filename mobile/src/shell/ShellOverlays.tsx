import { Linking } from 'react-native';
import { AppModal } from '../components/AppModal';
import { Button } from '../components/Button';
import { EmptyState } from '../components/ListState';
import { WindowBar } from '../components/WindowBar';
import type { useNotificationsController } from '../features/notifications/useNotificationsController';
import { webAppBaseUrl } from '../lib/webAppBaseUrl';
import type { ModuleRouteKey } from '../navigation/moduleRoutes';
import type { ColorTokens } from '../theme/tokens';
import type { Overlay, OverlayFlags, ShowOverlay } from './overlays';

type ShellOverlaysProps = {
  colors: ColorTokens;
  flags: Omit<OverlayFlags, 'bell'>;
  show: ShowOverlay;
  bell: ReturnType<typeof useNotificationsController>;
  activeModuleKey: ModuleRouteKey;
};

/** The full-screen windows that the shell opens over the modules. */
export function ShellOverlays({ flags, show, bell }: ShellOverlaysProps) {
  const close = (overlay: Overlay) => () => show(null, overlay);
  return (
    <>
      <AppModal visible={flags.advisor} onClose={close('advisor')} label="Мой Tavrix">
        <WindowBar title="Мой Tavrix" onClose={close('advisor')} />
        <EmptyState text="Раздел скоро появится в приложении." />
      </AppModal>
      <AppModal visible={flags.help} onClose={close('help')} label="Помощь">
        <WindowBar title="Помощь" onClose={close('help')}>
          <Button
            variant="quiet"
            title="На сайт"
            onPress={() => void Linking.openURL(webAppBaseUrl())}
          />
        </WindowBar>
        <EmptyState text="Раздел скоро появится в приложении." />
      </AppModal>
      <AppModal visible={flags.support} onClose={close('support')} label="Поддержка">
        <WindowBar title="Поддержка" onClose={close('support')} />
        <EmptyState text="Раздел скоро появится в приложении." />
      </AppModal>
      <AppModal
        visible={flags.reminders}
        onClose={close('reminders')}
        animation="slide"
        label="Напоминания"
      >
        <WindowBar title="Напоминания" />
        <EmptyState text="Раздел скоро появится в приложении." />
      </AppModal>
      <AppModal visible={bell.open} onClose={close('bell')} label="Уведомления">
        <WindowBar title="Уведомления" onClose={close('bell')} />
        <EmptyState text="Раздел скоро появится в приложении." />
      </AppModal>
    </>
  );
}
