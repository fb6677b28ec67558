import { Component, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FailedState } from '@/components/lists/ListState';
import { space } from '@/theme/scale';

/**
 * Keeps a screen that can't be drawn from taking the app down: its stack is restored at the next
 * start, which would fail again, and so would every one after it.
 */
export class ScreenGuard extends Component<{ children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError = () => ({ failed: true });

  override render() {
    if (!this.state.failed) return this.props.children;
    return (
      <View style={styles.page}>
        <FailedState
          text="Не удалось открыть раздел"
          onRetry={() => this.setState({ failed: false })}
        />
      </View>
    );
  }
}

const styles = StyleSheet.create({ page: { padding: space.l } });
