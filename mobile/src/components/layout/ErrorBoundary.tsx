import { Component, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/components/controls/Button';
import { FailedState } from '@/components/lists/ListState';
import { space } from '@/theme/scale';

type ErrorBoundaryProps = {
  children: ReactNode;
  /** Adds a close button, for content that hides everything else. */
  onClose?: () => void;
  /** Wraps the error message, for children that bring their own modal. */
  frame?: (message: ReactNode) => ReactNode;
};

/**
 * Keeps a render error from taking the app down. The navigation stack is restored at the next start,
 * so without this a broken screen would crash every later start too.
 */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError = () => ({ failed: true });

  override render() {
    const { children, onClose, frame } = this.props;
    if (!this.state.failed) return children;
    const message = (
      <View style={styles.message}>
        <FailedState
          text="Не удалось открыть раздел"
          onRetry={() => this.setState({ failed: false })}
        />
        {onClose && <Button variant="quiet" title="Закрыть" onPress={() => onClose()} />}
      </View>
    );
    return frame ? frame(message) : message;
  }
}

const styles = StyleSheet.create({ message: { padding: space.l, gap: space.s } });
