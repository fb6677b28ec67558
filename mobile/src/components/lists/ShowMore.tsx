import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Button } from '@/components/controls/Button';
import { FailedState } from './ListState';

type ShowMoreProps = {
  hasMore: boolean;
  /** Shown in parentheses after the title. */
  remaining?: number;
  loading?: boolean;
  /** The next page failed to load; «Повторить» then calls `onPress`. */
  failed?: boolean;
  onPress: () => void;
};

/** The button under a list that loads its next rows. It renders nothing on the last page. */
export function ShowMore({ hasMore, remaining, loading, failed, onPress }: ShowMoreProps) {
  if (!hasMore) return null;
  if (failed && !loading) return <FailedState onRetry={onPress} />;
  const title = remaining ? `Показать ещё (${remaining})` : 'Показать ещё';
  return (
    <Button
      wide
      small
      iconAfter
      variant="outline"
      icon={ChevronDown}
      title={loading ? 'Загрузка…' : title}
      busy={loading}
      onPress={onPress}
    />
  );
}
