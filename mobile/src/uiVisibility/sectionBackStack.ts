import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useEffectEvent } from 'react';

type Section = { goBack: () => void; isInFront: () => boolean };

const always = () => true;

/** The open sections of screens, newest last. */
const sections: Section[] = [];

/** Registers a section that the back button closes; the result takes it off the list again. */
export function pushSectionBack(goBack: () => void, isInFront: () => boolean = always) {
  sections.push({ goBack, isInFront });
  return () => {
    const index = sections.findLastIndex((section) => section.goBack === goBack);
    if (index >= 0) sections.splice(index, 1);
  };
}

/** Calls the newest section of the screen in front; false when there is none. */
export function consumeSectionBack(): boolean {
  const newest = sections.findLast((section) => section.isInFront());
  newest?.goBack();
  return newest !== undefined;
}

/**
 * Takes the back button while `open`. Screens that are covered keep their place in the order but
 * are asked only when they are in front again.
 */
export function useSectionBack(open: boolean, onBack: () => void) {
  const navigation = useContext(NavigationContext);
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!open) return;
    // A covered screen may be frozen, so the question goes to the navigation, not to a render.
    return pushSectionBack(
      () => goBack(),
      () => navigation?.isFocused() ?? true,
    );
  }, [open, navigation]);
}
