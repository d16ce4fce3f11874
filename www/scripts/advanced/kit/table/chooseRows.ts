/**
 * Tells which row of a table the user wants, by a click, or by the arrow keys and Enter. What can be pressed or ticked in a
 * row works for itself.
 */
export function chooseRows(table: HTMLTableElement, onChoose: (row: HTMLTableRowElement) => void): void {
  const [body] = table.tBodies;
  if (!body) return;
  table.role = 'grid';
  // The rows are one stop of the Tab key together: the body takes the focus and hands it on to one of them.
  body.tabIndex = 0;
  let last: HTMLElement | undefined;

  body.addEventListener('focusin', ({ target }) => {
    if (target === body) {
      const shown = shownRows(body);
      const isThere = last?.isConnected && !last.hidden;
      const selected = shown.find((row) => row.ariaSelected === 'true');
      (isThere ? last : (selected ?? shown[0]))?.focus();
    } else if (target instanceof Element) {
      body.tabIndex = -1; // or the way back would end here
      last = target.closest('tr') ?? undefined;
    }
  });
  body.addEventListener('focusout', () => {
    body.tabIndex = 0;
  });

  body.addEventListener('click', ({ target }) => {
    if (!(target instanceof Element) || target.closest('button, input, select, a, label')) return;
    const row = target.closest('tr');
    if (row) onChoose(row);
  });
  body.addEventListener('keydown', (event) => {
    if (!(event.target instanceof HTMLTableRowElement)) return;
    if (event.key === 'Enter' || event.key === ' ') onChoose(event.target);
    else if (!moveFocus(shownRows(body), event.target, event.key)) return;
    event.preventDefault();
  });
}

const shownRows = (body: HTMLTableSectionElement) =>
  [...body.rows].filter(({ hidden, inert }) => !hidden && !inert);

/** @returns whether the key is one that moves */
function moveFocus(rows: readonly HTMLTableRowElement[], row: HTMLTableRowElement, key: string): boolean {
  const index = rows.indexOf(row);
  const next = { ArrowUp: index - 1, ArrowDown: index + 1, Home: 0, End: rows.length - 1 }[key];
  if (next === undefined) return false;
  rows[next]?.focus();
  return true;
}
