import { namedOptions } from '@/components/fields/namedOptions';
/** The empty id stands for the company as a whole. */
export const legalEntityOptions = (entities: readonly { id: string; name: string }[]) => [
  { id: '', label: 'Компания (без привязки)' },
  ...namedOptions(entities.filter(({ id }) => id)),
];
