import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useEffectEvent, useState } from 'react';
import { type Leaving, leaveForm } from '@/data/leaveForm';
import { noteNewView } from '@/lib/doubleTap';

type Section = { goBack: () => void; isInFront: () => boolean };

const always = () => true;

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

/** Calls the newest section of the focused screen; false when there is none. */
export function consumeSectionBack(): boolean {
  const newest = sections.findLast((section) => section.isInFront());
  newest?.goBack();
  return newest !== undefined;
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
    noteNewView();
    // A covered screen may be frozen, so focus is read from the navigator, not from state.
    const stop = pushSectionBack(
      () => goBack(),
      () => navigation?.isFocused() ?? true,
    );
    return () => {
      stop();
      noteNewView();
    };
  }, [open, navigation]);
}

/** While a screen is left after its question: one answer is enough for all of its forms. */
let isLeaving = false;

/**
 * For a form that is a part of the screen itself: the back button asks before it leaves the screen
 * with typed text, and so does "Дашборд", which closes all modules above the first one. Open
 * sections close first, because that loses nothing.
 */
export function useAskOnBack(form: Leaving) {
  const navigation = useContext(NavigationContext);
  const hasUnsent = useEffectEvent(() => form.hasUnsent());
  const ask = useEffectEvent((leave: () => void) => leaveForm(form, leave));
  useEffect(() => {
    if (!navigation) return;
    const question = {
      goBack: () =>
        ask(() => {
          isLeaving = true;
          navigation.goBack();
          isLeaving = false;
        }),
      // The lowest screen stays when the app goes to the background.
      isInFront: () =>
        !isLeaving && navigation.isFocused() && navigation.canGoBack() && hasUnsent(),
    };
    sections.unshift(question);
    const stop = navigation.addListener('beforeRemove', (event) => {
      const { action } = event.data;
      if (action.type !== 'POP_TO_TOP' || !hasUnsent()) return;
      event.preventDefault();
      ask(() => navigation.dispatch(action));
    });
    return () => {
      stop();
      sections.splice(sections.indexOf(question), 1);
    };
  }, [navigation]);
}

/**
 * For a screen whose `KeptTab`s hold forms: the back button also asks about those that are out of
 * sight. Pass the result to `HostedForms` around the tabs; the forms join with `useAskOnClose`.
 */
export function useAskAboutTabs() {
  const [forms] = useState(() => new Map<string, Leaving>());
  useAskOnBack({
    hasUnsent: () => [...forms.values()].some((form) => form.hasUnsent()),
    reset: () => {
      for (const form of forms.values()) form.reset();
    },
  });
  return forms;
}
