import { type RefObject, useLayoutEffect, useState } from 'react';

/** What had the focus before each of the opened elements took it. */
const before = new WeakMap<Element, Element>();

/**
 * Moves the focus into what has just opened, unless a field in there has taken it already, and back to where it was
 * when that closes. `findFirst` gives what is to have the focus at first.
 */
export function useFocusInside(
  opened: RefObject<HTMLElement | null>,
  findFirst = (element: HTMLElement): HTMLElement | undefined => element,
): void {
  const [focused] = useState(() => document.activeElement);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focus moves once, on opening
  useLayoutEffect(() => {
    const element = opened.current;
    if (!element) return;
    const hasFocus = element.contains(document.activeElement);
    const current = hasFocus ? focused : document.activeElement;
    if (current) before.set(element, current);
    if (!hasFocus) findFirst(element)?.focus({ preventScroll: true });

    return () => {
      const opener = findOpener(element);
      if (element.contains(document.activeElement)) focus(opener);
      // A tap outside has taken the focus, but not out of the dialog that holds all this.
      else if (document.activeElement === document.body) focus(opener?.closest('[role="dialog"]'));
    };
  }, []);
}

function focus(element: Element | null | undefined): void {
  if (element instanceof HTMLElement) element.focus({ preventScroll: true });
}

/** A row of a menu that has opened a dialog is gone with its menu: then it is what has opened the menu. */
function findOpener(closed: Element): Element | undefined {
  const opener = before.get(closed);
  if (!opener || opener.isConnected) return opener;
  for (let around: Element | null = opener; around; around = around.parentElement) {
    if (before.has(around)) return findOpener(around);
  }
  return undefined;
}
