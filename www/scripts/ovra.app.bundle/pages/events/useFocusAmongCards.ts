import { type FocusEvent, useLayoutEffect, useRef } from 'react';

/**
 * Leads the focus from a card that goes, by itself or by the user, to the one that takes its place, or else to the last one.
 *
 * @param cards what the list is made of: whenever it changes, some may have gone
 * @returns what the element around the list needs
 */
export function useFocusAmongCards(cards: readonly unknown[]) {
  const list = useRef<HTMLDivElement>(null);
  const focused = useRef<{ card: Element; index: number }>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: other cards are the reason to look
  useLayoutEffect(() => {
    const last = focused.current;
    if (!last || last.card.isConnected) return;
    focused.current = undefined;
    if (document.activeElement !== document.body) return;
    const titles = [...(list.current?.querySelectorAll<HTMLElement>('[data-index] h2') ?? [])];
    const next = titles.find((title) => indexOf(title.closest('[data-index]')) >= last.index);
    (next ?? titles.at(-1) ?? list.current?.querySelector('h2'))?.focus();
  }, [cards]);

  return {
    ref: list,
    onFocus({ target }: FocusEvent) {
      const card = target.closest('[data-index]');
      focused.current = card ? { card, index: indexOf(card) } : undefined;
    },
    /** React doesn't tell of the focus that a card takes with it. */
    onBlur() {
      focused.current = undefined;
    },
  };
}

const indexOf = (card: Element | null): number => Number(card?.getAttribute('data-index'));
