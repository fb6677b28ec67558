import { members } from './core/accounts';
import { combination } from './core/random';
import { daysFromNow } from './core/time';

/** How many days back the large company's records go. */
export const HISTORY_DAYS = 720;
export const longAgo = () => daysFromNow(-HISTORY_DAYS);

export const staffIds = (company: { id: string }) =>
  members.where('companyId', company.id).map(({ userId }) => userId);

export const TOWNS = [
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

/** 300 different names; then they repeat. */
export function personName(n: number) {
  const isWoman = n % 2 === 1;
  const [surname, first] = combination(n >> 1, SURNAMES, isWoman ? WOMEN : MEN);
  return `${first} ${surname}${isWoman ? 'а' : ''}`;
}
