import { createContext, type ReactNode, useContext } from 'react';
import { CenteredSpinner } from '@/components/display/CenteredSpinner';
import { lazyScreen } from '@/components/layout/lazyScreen';
import { AppModal } from '@/components/modals/AppModal';
import { filePreview, useCurrentPreview } from './filePreview';

const FilePreviewBody = lazyScreen(
  () => import('./FilePreviewBody').then((m) => m.FilePreviewBody),
  () => <CenteredSpinner />,
);

const IsMounted = createContext(false);

/** The openers of the app's file preview. */
export function useFilePreview(): typeof filePreview {
  if (!useContext(IsMounted)) {
    throw new Error('useFilePreview must be used within FilePreviewProvider');
  }
  return filePreview;
}

/** Renders the preview above whatever screen or modal has opened it. */
export function FilePreviewProvider({ children }: { children: ReactNode }) {
  return (
    <IsMounted value={true}>
      {children}
      <FilePreviewModal />
    </IsMounted>
  );
}

function FilePreviewModal() {
  const preview = useCurrentPreview((state) => state.preview);
  return (
    <AppModal
      visible={preview !== null}
      animation="slide"
      label="Просмотр"
      onClose={filePreview.close}
    >
      {preview && (
        <FilePreviewBody
          content={preview.content}
          error={preview.error}
          onClose={filePreview.close}
        />
      )}
    </AppModal>
  );
}
