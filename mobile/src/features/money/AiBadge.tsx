import { Pill } from '@/components/display/Pill';

/** On what the assistant has recorded. */
export const AiBadge = () => <Pill text="AI" tone="accent" />;
