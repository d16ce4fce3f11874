import { type RefObject, useLayoutEffect, useState } from 'react';

/**
 * Moves the focus into what has just opened, unless a field in there has taken it already, and back to where it was
 * when that closes. `findFirst` gives what is to have the focus at first.
 */
export function useFocusInside(
  opened: RefObject<HTMLElement | null>,
  findFirst = (element: HTMLElement): HTMLElement | undefined => element,
): void {
  const [opener] = useState(() => document.activeElement);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focus moves once, on opening
  useLayoutEffect(() => {
    const element = opened.current;
    if (!element) return;
    const hasFocus = element.contains(document.activeElement);
    const before = hasFocus ? opener : document.activeElement;
    if (!hasFocus) findFirst(element)?.focus({ preventScroll: true });

    return () => {
      const isStillInside = element.contains(document.activeElement);
      if (isStillInside && before instanceof HTMLElement) before.focus({ preventScroll: true });
    };
  }, []);
}
