import { Pill } from '@/components/display/Pill';

/** Marks an article or operation that the AI assistant created. */
export const AiBadge = () => <Pill text="AI" tone="accent" />;
