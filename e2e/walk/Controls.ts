import { ancestry, isInput, labelOf, type View } from './views.ts';

/** The back button does as much; and a signed-out app has no module left to walk. */
const NEVER = /^(Выйти|Закрыть|Назад|Отмена|Скрыть)/;
const SUBMITS = /^(Сохранить|Создать|Отправить|Применить|Готово|Далее|Подтвердить|Войти)/;
const DELETES = /^(Удалить|Отключить|Очистить|Сбросить)/;
/** More than one row of a list, because rows differ with their data. */
const LABELS_PER_KIND = 2;

export type Control = { view: View; label: string; kind: string };

/**
 * Controls are of one kind when they stand at the same place in the component tree. Keys with a
 * digit are taken for ids, so the rows of a list share a kind and named tabs do not.
 */
function kindOf(view: View) {
  let kind = '';
  for (const { type, key, index } of ancestry(view)) {
    const name = typeof type === 'function' ? (type as { name: string }).name : '';
    kind += `${name}${key === null ? index : /\d/.test(key) ? '*' : key}/`;
  }
  return kind;
}

export function isEnabled(view: View) {
  const { focusable, editable, enabled, accessibilityState } = view.props;
  if (isInput(view)) return editable !== false;
  if (view.type === 'AndroidSwitch') return enabled !== false;
  // An expanded section stays so, or its content would be out of reach.
  return focusable && !accessibilityState?.disabled && !accessibilityState?.expanded;
}

/** A form is filled in before it is submitted, and a record is deleted when all else is done. */
const turnOf = ({ label }: Control) => (DELETES.test(label) ? 2 : SUBMITS.test(label) ? 1 : 0);

/** Remembers what has been used, and chooses what to use next. */
export class Controls {
  private readonly used = new Map<string, Set<string>>();
  private readonly kinds = new WeakMap<object, string>();

  /** From the bottom up: what a press reveals mostly lies below it, and filters lie above rows. */
  next(views: View[]) {
    const controls = views.filter(isEnabled).map((view) => this.controlOf(view));
    // A block that was entered from a tile is used up and then left, so the next tile gets its turn.
    const exit = controls.findIndex(({ label }) => label === 'Все разделы');
    const unused = controls.slice(exit + 1).filter(({ label, kind }) => {
      const labels = this.used.get(kind) ?? new Set();
      return !NEVER.test(label) && !labels.has(label) && labels.size < LABELS_PER_KIND;
    });
    return unused.reverse().sort((a, b) => turnOf(a) - turnOf(b))[0] ?? controls[exit];
  }

  markUsed({ kind, label }: Control) {
    this.used.set(kind, (this.used.get(kind) ?? new Set<string>()).add(label));
  }

  markUnused({ kind, label }: Control) {
    this.used.get(kind)?.delete(label);
  }

  private controlOf(view: View): Control {
    // A select or a counter has its value after a colon, and stays the same control when that changes.
    const label = labelOf(view).replace(/:.*/s, '');
    const place = this.kinds.get(view.fiber) ?? kindOf(view);
    this.kinds.set(view.fiber, place);
    // Sections may be rows of one list, and yet each holds something else.
    const isSection = view.props.accessibilityState?.expanded === false;
    return { view, label, kind: isSection ? place + label.replace(/\d.*/, '') : place };
  }
}
