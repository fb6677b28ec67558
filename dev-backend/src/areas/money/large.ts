import type { Demo } from '../../core/demoCompany';
import type { Random } from '../../core/random';
import { daysFromNow, localDay } from '../../core/time';
import { HISTORY_DAYS, staffIds } from '../../largeCompany';
import { counterparties } from '../counterparties';
import { projects } from '../projects';
import { accounts, items, operations } from './records';

const OPERATIONS = 10_000;
const PURCHASES = [
  'Сухие смеси и грунтовка',
  'Кабель и автоматы',
  'Работы по акту',
  'Доставка манипулятором',
  'Трубы и фитинги',
  'Плитка и затирка, второй этаж',
  'Крепёж и расходники',
  'Аренда лесов, две недели',
];
const RECEIPTS = ['Аванс по договору', 'Оплата этапа по акту', 'Дополнительные работы'];

export function seedLarge({ company }: Demo, { below, chance, oneOf }: Random) {
  const staff = staffIds(company);
  const partyIds = counterparties
    .of(company)
    .all()
    .map(({ id }) => id);
  const sitesByAge = projects.of(company).all();
  const book = operations.of(company);
  const [income, expense] = (['income', 'expense'] as const).map((type) =>
    items.of(company).where('type', type),
  );
  const purses = accounts.of(company).all();
  for (let n = book.size; n < OPERATIONS; n++) {
    const at = daysFromNow(
      -Math.floor((HISTORY_DAYS * n) / OPERATIONS),
      `${n % 10}:${10 + below(50)}`,
    );
    const isIncome = chance(0.2);
    const purse = oneOf(purses);
    book.insert({
      type: isIncome ? 'income' : 'expense',
      amount: `${(1 + below(900)) * (isIncome ? 510 : 100)}.${10 + below(90)}`,
      accountId: purse.id,
      itemId: oneOf((isIncome ? income : expense) ?? []).id,
      counterpartyId: oneOf(partyIds),
      legalEntityId: purse.legalEntityId,
      projectId: chance(0.6) ? oneOf(sitesByAge).id : null,
      operationDate: `${localDay(at)}T00:00:00.000Z`,
      comment: oneOf(isIncome ? RECEIPTS : PURCHASES),
      source: chance(0.1) ? 'ai' : 'manual',
      userId: oneOf(staff),
      cashShiftId: null,
      createdAt: at,
    });
  }
}
