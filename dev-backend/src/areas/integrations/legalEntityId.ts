import { badRequest } from '../../core/errors';
import { textOf } from '../../core/http';
import type { Me } from '../../core/sessions';
import { legalEntities } from '../companies';

/** The legal entity that a new connection is for. It must be one of the caller's company. */
export function legalEntityId({ company }: Me, sent: unknown) {
  const found = legalEntities.of(company).get(textOf(sent));
  if (!found) throw badRequest('Юрлицо не найдено.');
  return found.id;
}
