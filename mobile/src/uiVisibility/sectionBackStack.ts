import {
  type NavigationAction,
  NavigationContext,
  NavigationRouteContext,
  StackActions,
} from '@react-navigation/native';
import { type ContextType, useContext, useEffect, useEffectEvent, useState } from 'react';
import { isOnLowerScreen } from '@/data/formStores';
import { goesWithScreen, type Leaving, leaveForm } from '@/data/leaveForm';
import type { ModuleRouteKey } from '@/navigation/moduleRoutes';
import { returnToTypedText } from '@/navigation/navigateToModule';
import { watchSession } from '@/session/watchSession';

type Section = { goBack: () => void; isInFront: () => boolean };

const always = () => true;
const never = () => false;

/** The open sections of screens, newest last. */
const sections: Section[] = [];

/** Registers a section that the back button closes; returns the function that unregisters it. */
export function pushSectionBack(goBack: () => void, isInFront: () => boolean = always) {
  sections.push({ goBack, isInFront });
  return () => {
    const index = sections.findLastIndex((section) => section.goBack === goBack);
    if (index >= 0) sections.splice(index, 1);
  };
}

type Screen = NonNullable<ContextType<typeof NavigationContext>>;

type ScreenForm = Leaving & { routeKey?: string; isAbout: (recordId: string) => boolean };

/** The forms that are parts of screens. */
const screenForms = new Map<ScreenForm, Screen>();

/** While screens are left after the question. A form's text may be gone only with the next render. */
let isLeaving = false;

export const isLeavingScreens = () => isLeaving;

/**
 * Whether closing all modules, or the one of this route, would lose typed text. With a record only
 * if the newest is in its card: an e-mail that is being written there covers it.
 */
export const hasTypedText = (route?: string, recordId?: string) => {
  const newest = [...screenForms.keys()].findLast(
    (form) => (route === undefined || form.routeKey === route) && form.hasUnsent(),
  );
  return newest !== undefined && (recordId === undefined || newest.isAbout(recordId));
};

/** One question for all the forms that would lose typed text, so that staying keeps all of it. */
function askToLeave(leave: () => void, only?: Screen, stay?: () => void) {
  const unsent = [...screenForms].flatMap(([form, screen]) =>
    (!only || screen === only) && form.hasUnsent() ? form : [],
  );
  const reset = () => {
    for (const form of unsent) form.reset();
  };
  leaveForm({ hasUnsent: () => unsent.length > 0, reset }, () => leaveScreens(leave), stay);
}

function leaveScreens(leave: () => void) {
  isLeaving = true;
  try {
    leave();
  } finally {
    isLeaving = false;
  }
}

/**
 * Closes the newest section of the focused screen, or asks before the screen closes with typed
 * text; false when there is neither.
 */
export function consumeSectionBack(): boolean {
  const newest = sections.findLast((section) => section.isInFront());
  if (newest) {
    newest.goBack();
    return true;
  }
  const [, screen] =
    [...screenForms].find(([form, one]) => one.isFocused() && form.hasUnsent()) ?? [];
  // The lowest screen stays when the app goes to the background.
  if (!screen?.canGoBack()) return false;
  askToLeave(() => screen.goBack(), screen);
  return true;
}

/**
 * Takes the back button while `open`. Screens that are covered keep their place in the order but
 * are skipped until they are focused again.
 */
export function useSectionBack(open: boolean, onBack: () => void) {
  const navigation = useContext(NavigationContext);
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!open) return;
    // A covered screen may be frozen, so focus is read from the navigator, not from state.
    return pushSectionBack(
      () => goBack(),
      () => navigation?.isFocused() ?? true,
    );
  }, [open, navigation]);
}

/** "Дашборд" goes back to the first screen, or replaces all where that is another module. */
const closesModules = ({ type, payload }: NavigationAction) =>
  type === 'POP_TO_TOP' ||
  (type === 'RESET' && (payload as { routes: readonly unknown[] }).routes.length === 1);

/**
 * For a form that is a part of the screen itself: the back button asks before it leaves the screen
 * with typed text, and so does "Дашборд", which also closes the covered screens.
 */
export function useAskOnBack(form: Leaving, isAbout: (recordId: string) => boolean = never) {
  const navigation = useContext(NavigationContext);
  const routeKey = useContext(NavigationRouteContext)?.key;
  const showsText = useEffectEvent(() => goesWithScreen(form));
  const isOnlyHere = useEffectEvent(() => !isOnLowerScreen(form, routeKey));
  const reset = useEffectEvent(() => form.reset());
  const isOf = useEffectEvent(isAbout);
  useEffect(() => {
    if (!navigation) return;
    const sessionEnded = watchSession();
    const isGone = () =>
      sessionEnded() ||
      // The shell's overlays belong to no screen.
      (routeKey !== undefined && !navigation.getState().routes.some(({ key }) => key === routeKey));
    const hasText = () => !isLeaving && !isGone() && showsText();
    const current = {
      routeKey,
      hasUnsent: () => hasText() && isOnlyHere(),
      reset: () => reset(),
      isAbout: (recordId: string) => isOf(recordId),
    };
    screenForms.set(current, navigation);
    const stop = navigation.addListener('beforeRemove', (event) => {
      const { action } = event.data;
      // Also when a screen below has the same text: whoever stays goes on with it here.
      if (!closesModules(action) || !hasText()) return;
      event.preventDefault();
      const { index, routes } = navigation.getState();
      const above = index - routes.findIndex(({ key }) => key === routeKey);
      // The text may be in a covered screen, and whoever stays for it has to see it.
      const showText = () => {
        const isCovered = above > 0 && navigation.getState().index === index;
        if (isCovered) leaveScreens(() => navigation.dispatch(StackActions.pop(above)));
      };
      askToLeave(() => navigation.dispatch(action), undefined, showText);
    });
    const forget = () => {
      stop();
      screenForms.delete(current);
    };
    return () => {
      if (navigation.isFocused() || isGone()) return forget();
      // A modal's content goes while another screen covers it, and its kept text is back with it.
      const stopWaiting = navigation.addListener('state', () => {
        if (!navigation.isFocused() && !isGone()) return;
        stopWaiting();
        forget();
      });
    };
  }, [navigation, routeKey]);
}

/**
 * For a card or modal with a form: its `onClose`. «Дашборд» asks too, from a module above it.
 * For what a push opens, name its `module`: closing it leads back to half-typed text of that module
 * under it, such as that of another card. With `isAbout` a push about its record leads back to its
 * text, which would be out of sight under a new screen.
 */
export function useCloseForm(
  form: Leaving,
  close: () => void,
  module?: ModuleRouteKey,
  isAbout?: (recordId: string) => boolean,
) {
  useAskOnBack(form, isAbout);
  return () =>
    leaveForm(form, () => {
      close();
      if (module) returnToTypedText(module, hasTypedText, { withinModule: true });
    });
}

/**
 * For a screen whose `KeptTab`s hold forms: the back button also asks about those that are out of
 * sight. Pass the result to `HostedForms` around the tabs; the forms join with `useAskOnClose`.
 */
export function useAskAboutTabs() {
  const [forms] = useState(() => new Map<string, Leaving>());
  useAskOnBack({
    hasUnsent: () => [...forms.values()].some(goesWithScreen),
    reset: () => {
      for (const form of forms.values()) form.reset();
    },
  });
  return forms;
}
