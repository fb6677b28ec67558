import { counterparties } from './areas/counterparties';
import { accounts, items, operations } from './areas/money/records';
import { employeeProfiles, newProfile } from './areas/people';
import { projects } from './areas/projects';
import { type Participant, taskMessages, tasks } from './areas/tasks/records';
import { members, users } from './core/accounts';
import type { Area } from './core/area';
import { daysFromNow, localDay } from './core/time';
import type { Demo } from './demo';

const EMPLOYEES = 300;
const COUNTERPARTIES = 2_000;
const PROJECTS = 120;
const TASKS = 5_000;
const OPERATIONS = 10_000;
/** How far back the tasks and operations go. */
const DAYS = 720;

const SURNAMES = [
  'Абрамов',
  'Баранов',
  'Воронин',
  'Герасимов',
  'Данилов',
  'Ершов',
  'Жданов',
  'Калинин',
  'Лазарев',
  'Макаров',
  'Назаров',
  'Осипов',
  'Поляков',
  'Романов',
  'Суханов',
];
const MEN = [
  'Андрей',
  'Борис',
  'Вадим',
  'Глеб',
  'Денис',
  'Егор',
  'Кирилл',
  'Леонид',
  'Максим',
  'Роман',
];
const WOMEN = [
  'Алина',
  'Вера',
  'Галина',
  'Дарья',
  'Жанна',
  'Ирина',
  'Ксения',
  'Лидия',
  'Мария',
  'Нина',
];
const POSITIONS = [
  'Монтажник',
  'Электрик',
  'Штукатур-маляр',
  'Плиточник',
  'Прораб',
  'Инженер-сметчик',
  'Водитель',
  'Кладовщик',
  'Менеджер по закупкам',
  'Бухгалтер',
];

const TRADES = [
  'Строй',
  'Тепло',
  'Электро',
  'Метал',
  'Дом',
  'Кровля',
  'Фасад',
  'Бетон',
  'Окна',
  'Пром',
];
const KINDS = ['Сервис', 'Монтаж', 'Снаб', 'Торг', 'Мастер', 'Комплект', 'Альянс', 'Центр'];
const TOWNS = [
  'Балашиха',
  'Дмитров',
  'Зеленоград',
  'Истра',
  'Калуга',
  'Клин',
  'Коломна',
  'Королёв',
  'Красногорск',
  'Люберцы',
  'Мытищи',
  'Ногинск',
  'Обнинск',
  'Одинцово',
  'Подольск',
  'Пушкино',
  'Серпухов',
  'Тверь',
  'Тула',
  'Химки',
  'Чехов',
  'Щёлково',
  'Электросталь',
  'Ярославль',
  'Владимир',
];
const OBJECTS = ['Жилой дом', 'Офис', 'Склад', 'Магазин', 'Школа'];

const JOBS = [
  'Заказать материалы на неделю',
  'Проверить журнал работ',
  'Согласовать график поставок',
  'Закрыть акт за прошлый месяц',
  'Устранить замечания технадзора',
  'Подготовить смету на дополнительные работы',
  'Принять бригаду после обеда',
  'Вызвать электрика на подключение щита',
  'Вывезти мусор с площадки',
  'Сфотографировать скрытые работы',
  'Получить пропуска для машин',
  'Пересчитать остатки на складе',
  'Передать заказчику исполнительную документацию',
  'Провести инструктаж по охране труда',
  'Выбрать подрядчика на фасад',
];
const SAYINGS = [
  'Сделаю до вечера, фото приложу сюда',
  'Поставщик перенёс доставку на завтра, бригада пока на втором этаже',
  'Готово, можно проверять',
  'Нужна подпись заказчика, он будет в четверг',
  'Не хватает двух позиций, заказал',
];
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

/** The same company at every start. */
function dice() {
  let state = 20_260_601;
  const roll = () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
  return {
    below: (limit: number) => Math.floor(roll() * limit),
    chance: (share: number) => roll() < share,
    oneOf: <T>(list: readonly T[]): T => {
      const found = list[Math.floor(roll() * list.length)];
      if (found === undefined) throw new Error('Nothing to choose from');
      return found;
    },
  };
}

/** Every n-th mixture of the lists is another one, until all are used up. */
function mixture<T extends readonly (readonly string[])[]>(n: number, ...lists: T) {
  let rest = n;
  return lists.map((list) => {
    const word = list[rest % list.length] ?? '';
    rest = Math.floor(rest / list.length);
    return word;
  });
}

/** Grows the demo company until it has as much as a large one after some years. */
function grow({ company, user: owner }: Demo) {
  const { below, chance, oneOf } = dice();
  const longAgo = daysFromNow(-DAYS);
  const staff = members.where('companyId', company.id).map(({ userId }) => userId);
  const { passwordHash } = owner;

  for (let n = 0; staff.length < EMPLOYEES; n++) {
    const isWoman = n % 2 === 1;
    const [surname = '', first = ''] = mixture(n >> 1, SURNAMES, isWoman ? WOMEN : MEN);
    const name = `${first} ${surname}${isWoman ? 'а' : ''}`;
    const { id } = users.insert({
      name,
      email: `employee-${n + 1}@stroydom.ru`,
      phone: `+7 916 ${100 + (n % 900)}-${10 + (n % 90)}-${10 + ((n * 7) % 90)}`,
      passwordHash,
      emailVerified: true,
      isSuperadmin: false,
      uiDisplayPreferences: null,
      createdAt: longAgo,
    });
    const member = { userId: id, roleInCompany: 'employee' as const };
    members.insert({ ...member, companyId: company.id, moduleAccess: null, createdAt: longAgo });
    employeeProfiles.of(company).insert({
      ...newProfile(member),
      position: oneOf(POSITIONS),
      hiredAt: daysFromNow(-30 - below(DAYS)),
      payload: { fullName: name },
      createdAt: longAgo,
    });
    staff.push(id);
  }

  const parties = counterparties.of(company);
  for (let n = 0; parties.size < COUNTERPARTIES; n++) {
    const [town, trade, kind] = mixture(n, TOWNS, TRADES, KINDS);
    parties.insert({
      name: `ООО «${trade}${kind?.toLowerCase()} ${town}»`,
      type: oneOf(['client', 'supplier', 'supplier', 'partner']),
      inn: String(5_000_000_000 + n * 7_919),
      legalAddress: `г. ${town}, ул. Заводская, д. ${1 + (n % 60)}`,
      legalEntityId: null,
      bankDetails: null,
      contactInfo: null,
      createdAt: longAgo,
    });
  }
  const partyIds = parties.all().map(({ id }) => id);

  const sites = projects.of(company);
  for (let n = 0; sites.size < PROJECTS; n++) {
    const [town, object] = mixture(n, TOWNS, OBJECTS);
    sites.insert({
      name: `${object}, ${town}`,
      description: null,
      archivedAt: null,
      legalEntityId: null,
      counterpartyId: oneOf(partyIds),
      deadlineAt: daysFromNow(below(400) - 100, '18:00'),
      registryStatus: 'active',
      totalAmount: `${(1 + below(90)) * 250_000}.00`,
      allowedAccountIds: [],
      memberUserIds: [oneOf(staff), oneOf(staff), oneOf(staff)],
      createdAt: longAgo,
    });
  }
  const sitesByAge = sites.all();

  const chats = taskMessages.of(company);
  const jobs = tasks.of(company);
  for (let n = jobs.size; n < TASKS; n++) {
    const age = 1 + Math.floor((DAYS * n) / TASKS);
    const createdAt = daysFromNow(-age, `${8 + below(10)}:${10 + below(50)}`);
    const site = oneOf(sitesByAge);
    const creator = chance(0.3) ? owner.id : oneOf(staff);
    const participants: Participant[] = [
      { userId: creator, role: 'creator' },
      { userId: oneOf(staff), role: 'assignee' },
    ];
    const task = jobs.insert({
      title: `${oneOf(JOBS)}: ${site.name}`,
      description: null,
      status: age > 40 ? oneOf(['done', 'done', 'done', 'failed']) : oneOf(['new', 'in_progress']),
      priority: oneOf(['low', 'normal', 'normal', 'normal', 'high', 'urgent']),
      deadlineAt: chance(0.8) ? daysFromNow(below(20) - age, '18:00') : null,
      projectId: site.id,
      counterpartyId: null,
      documentId: null,
      operationId: null,
      source: chance(0.1) ? 'ai' : null,
      participants,
      evaluations: [],
      createdAt,
    });
    if (chance(0.5)) continue;
    chats.insert({
      taskId: task.id,
      userId: participants[1]?.userId ?? creator,
      body: oneOf(SAYINGS),
      editedAt: null,
      replyToMessageId: null,
      readBy: [...new Set([creator, owner.id])].map((userId) => ({ userId, readAt: createdAt })),
      payload: {},
      createdAt,
    });
  }

  const book = operations.of(company);
  const [income, expense] = (['income', 'expense'] as const).map((type) =>
    items.of(company).where('type', type),
  );
  const purses = accounts.of(company).all();
  for (let n = book.size; n < OPERATIONS; n++) {
    const at = daysFromNow(-Math.floor((DAYS * n) / OPERATIONS), `${n % 10}:${10 + below(50)}`);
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

/** Asked for by LARGE_COMPANY=1, to see how the app copes; otherwise the demo company stays small. */
export const largeCompany: Area = process.env.LARGE_COMPANY === '1' ? { seedDemo: grow } : {};
