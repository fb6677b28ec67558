import { type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SkeletonRows } from '@/components/lists/SkeletonRows';
import { AppModal } from '@/components/modals/AppModal';
import { space } from '@/theme/scale';
import { ErrorBoundary } from './ErrorBoundary';

type Load<Props> = () => Promise<ComponentType<Props>>;

export type LazyScreen<Props = object> = ComponentType<Props> & {
  /** Loads the code ahead, so that no placeholder shows. A failure is reported when it mounts. */
  preload: () => Promise<unknown>;
};

/**
 * A screen or section whose code loads on first use, with a placeholder and an error boundary. One
 * that takes `onClose` can still be closed after an error.
 */
export function lazyScreen<Props extends object>(
  load: Load<Props>,
  Placeholder: ComponentType<NoInfer<Props>> = Skeleton,
): LazyScreen<Props> {
  const code = cached(load);
  const Screen = (props: Props & { onClose?: () => void }) => (
    <ErrorBoundary onClose={props.onClose}>
      <Lazy code={code} props={props}>
        <Placeholder {...props} />
      </Lazy>
    </ErrorBoundary>
  );
  return Object.assign(Screen, { preload: () => code.load().catch(() => undefined) });
}

function Skeleton() {
  return (
    <View style={styles.skeleton}>
      <SkeletonRows count={6} />
    </View>
  );
}

/** The same for a component that renders its own modal. Mount it only while it is open. */
export function lazyModal<Props extends { onClose: () => void }>(
  load: Load<Props>,
): ComponentType<Props> {
  const code = cached(load);
  return (props: Props) => (
    <ErrorBoundary
      onClose={props.onClose}
      frame={(message) => (
        <AppModal visible variant="dialog" onClose={props.onClose}>
          {message}
        </AppModal>
      )}
    >
      <Lazy code={code} props={props} />
    </ErrorBoundary>
  );
}

function cached<Props>(load: Load<Props>) {
  let component: ComponentType<Props> | undefined;
  return {
    peek: () => component,
    async load() {
      component ??= await load();
      return component;
    },
  };
}

type LazyProps<Props> = {
  code: ReturnType<typeof cached<Props>>;
  props: Props;
  /** Shown while the code loads. */
  children?: ReactNode;
};

// `React.lazy` remembers a failed load for good. This loads once per mount, so a retry works.
function Lazy<Props extends object>({ code, props, children }: LazyProps<Props>) {
  const [Component, setComponent] = useState(code.peek);
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  useEffect(() => {
    code.load().then(
      (loaded) => setComponent(() => loaded),
      (error: unknown) => setFailure({ error }),
    );
  }, [code]);
  if (failure) throw failure.error;
  return Component ? <Component {...props} /> : children;
}

const styles = StyleSheet.create({ skeleton: { padding: space.l } });
