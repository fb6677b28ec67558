/** React's record of a component, as far as the walk reads it. */
export type Fiber = {
  type: { name?: string; displayName?: string } | string | null;
  key: string | null;
  index: number;
  return: Fiber | null;
  memoizedProps: { route?: { name?: string } } | null;
};

// biome-ignore lint/suspicious/noExplicitAny: what crosses from the bundle to Android has no types.
export type Untyped = any;

/** A native view. A committed one never changes: React replaces it and its ancestors by clones. */
export type View = {
  tag: number;
  type: string;
  props: Record<string, Untyped>;
  fiber: Fiber;
  children: View[];
};

export const isText = ({ type }: View) => /^RCT(Selectable|Virtual)?Text$|TextInput/.test(type);
export const isInput = ({ type }: View) => type === 'AndroidTextInput';
export const isModal = ({ type }: View) => type === 'RCTModalHostView';

export const textOf = (view: View): string =>
  view.type === 'RCTRawText'
    ? view.props.text
    : view.children.map(textOf).join(isText(view) ? '' : ' ');

export const labelOf = (view: View): string =>
  view.props.accessibilityLabel ??
  view.props.placeholder ??
  textOf(view).replace(/\s+/g, ' ').trim();

/** The views and all their descendants, without hidden ones and covered screens. */
export function shownViews(views: View[], found: View[] = []) {
  for (const view of views) {
    if (view.props.display === 'none' || view.type === 'RCTRawText') continue;
    found.push(view);
    shownViews(view.type === 'RNSScreenStack' ? view.children.slice(-1) : view.children, found);
  }
  return found;
}

/** The components that rendered a view, innermost first. */
export function* ancestry({ fiber }: View) {
  for (let next: Fiber | null = fiber; next; next = next.return) yield next;
}

/** Android throws on any other. */
const ROLES = new Set(
  `none button dropdownlist togglebutton link search image imagebutton keyboardkey text adjustable
  summary header alert checkbox combobox menu menubar menuitem progressbar radio radiogroup
  scrollbar spinbutton switch tab tablist timer list grid pager scrollview horizontalscrollview
  viewgroup webview drawerlayout slidingdrawer iconmenu toolbar`.split(/\s+/),
);

/** Why Android would refuse to mount this view, if it would. */
export function mountFault(view: View) {
  const role = view.props.accessibilityRole;
  if (role && !ROLES.has(role)) return `Android has no accessibilityRole "${role}"`;
  const stray = !isText(view) && view.children.find(({ type }) => type === 'RCTRawText');
  return stray ? `Text outside <Text>: "${stray.props.text}"` : undefined;
}
