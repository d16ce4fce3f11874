import type { KeyboardEvent } from 'react';
import { findNextRow } from './findNextRow';

/** The row of a menu that has the focus at first: the chosen one, or the uppermost. */
export const findFirstRow = (menu: HTMLElement): HTMLElement | undefined =>
  menu.querySelector<HTMLElement>('[aria-selected="true"], [role="menuitemradio"][aria-checked="true"]') ??
  findRows(menu)[0];

/** Moves the focus through a menu by the keys. Tab leaves it, and so closes it. */
export function walkRows(event: KeyboardEvent<HTMLElement>, onRequestClose?: () => void): void {
  if (event.ctrlKey || event.metaKey || event.altKey) return;
  if (event.key === 'Tab') {
    event.preventDefault();
    onRequestClose?.();
    return;
  }
  const rows = findRows(event.currentTarget);
  const current = rows.findIndex((row) => row.matches(':focus'));
  const next = findNextRow(rows.map(readText), current, event.key);
  if (next === undefined) return;
  event.preventDefault();
  rows[next]?.focus({ focusVisible: true }); // WebKit would show no ring in a menu that a mouse has opened
}

const findRows = (menu: HTMLElement) => [...menu.querySelectorAll('button')];

/** Without the icon before the words, which is a character too. */
const readText = ({ textContent }: HTMLElement) => textContent.replace(/^[\p{Co}\s]+/u, '');
