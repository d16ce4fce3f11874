import { type FocusEvent, type KeyboardEvent, type RefObject, useReducer, useRef } from 'react';
import { flushSync } from 'react-dom';
import { TAB_STOPS } from '../../components/useScrollingByKeys';
import { findNextPlace } from './findNextPlace';
import type { RowVirtualizer } from './heights';
import type { OpenRow } from './listOpenRows';
import type { RowsInUse } from './RowsInUse';

/** What needs such keys itself, for its text or its value. */
const OWN_KEYS =
  'textarea, select, [contenteditable], [role="slider"], input:not([type="checkbox"], [type="radio"])';

type RowKeysOptions = {
  list: RefObject<HTMLElement | null>;
  rows: readonly OpenRow[];
  /** Where the row around an element stands, or -1. */
  placeOf: (element: EventTarget) => number;
  virtualizer: RowVirtualizer;
  /** Where the list begins, with what stands above its rows. In pixels. */
  top: number;
  inUse: RowsInUse;
};

/** Handlers that lead the focus through a list by the keys, also to rows that aren't drawn yet. */
export function useRowKeys({ list, rows, placeOf, virtualizer, top, inUse }: RowKeysOptions) {
  const [, redraw] = useReducer((times: number) => times + 1, 0);
  const endUse = useRef<() => void>(undefined);

  const use = (place: number) => {
    endUse.current?.();
    const row = rows[place];
    // The Tab key leads to its neighbours.
    endUse.current = row && inUse.use(row.id, 1);
  };

  const focusRow = (place: number) => {
    use(place);
    flushSync(redraw);
    const row = list.current?.querySelector<HTMLElement>(`:scope > [data-index="${place}"]`);
    if (!row) return;
    const name = row.querySelector<HTMLElement>('button[data-row-name]');
    const target = name ?? row.querySelector<HTMLElement>(TAB_STOPS) ?? row;
    if (target === row) row.tabIndex = -1; // else a screen reader would stop at the row and at what is in it
    target.focus({ preventScroll: true });
    if (place === 0) virtualizer.scrollToOffset(top);
    else virtualizer.scrollToIndex(place);
  };

  return {
    onFocus: ({ target }: FocusEvent) => use(placeOf(target)),
    onBlur: () => use(-1),
    onKeyDown(event: KeyboardEvent) {
      const { target, key } = event;
      const hasModifier = event.ctrlKey || event.metaKey || event.altKey || event.shiftKey;
      const place = placeOf(target);
      if (hasModifier || event.defaultPrevented || place === -1) return;
      if (target instanceof Element && target.matches(OWN_KEYS)) return;
      const { startIndex = 0, endIndex = 0 } = virtualizer.range ?? {};
      const next = findNextPlace(key, place, rows.length, endIndex - startIndex);
      if (next === undefined) return;
      event.preventDefault();
      focusRow(next);
    },
  };
}
