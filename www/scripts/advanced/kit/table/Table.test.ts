/*
 * Runs the table in a browser and looks at it from two sides: which rows it says are shown, and
 * which ones are really drawn in its body. `showTable` builds a scrolling area with a table for
 * each test, whose options may replace the usual columns or order. Rows appear in batches, changes
 * settle in a microtask, and the pointer holds rows in place, so tests wait for frames, let a
 * microtask pass or park the mouse where it matters.
 */
import { html } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { middleOf, mouse } from '../../../../../test/browser/finger';
import { Table, type TableOptions } from './Table';

type Trigger = { id: number | string; system: string; name: string; days: number };

/**
 * The two depots differ only in case and have to count as equal, so that the name decides between
 * them. `Light 9` and `Light 10` tell order by number from order by letter, and `<b>` has to
 * appear as text.
 */
const triggers: readonly Trigger[] = [
  { id: 1, system: 'Old Mill', name: 'gate', days: 9 },
  { id: 2, system: 'harbour Depot', name: 'Light 10', days: 10 },
  { id: 3, system: 'Harbour Depot', name: 'Light 9', days: 100 },
  { id: 4, system: 'Old Mill', name: 'Fan <b>', days: 2 },
];

function showTable(rows: Iterable<Trigger>, options: Partial<TableOptions<Trigger>> = {}) {
  const area = document.createElement('div');
  area.innerHTML = '<table></table>';
  area.style.cssText = 'height: 300px; overflow: auto';
  document.body.append(area);
  onTestFinished(() => area.remove());
  const element = area.querySelector('table') as HTMLTableElement;
  const table = new Table<Trigger>(element, {
    columns: [
      { name: 'position', title: '', isPosition: true },
      { name: 'tick', title: 'On', cell: ({ name }) => html`<input type="checkbox" aria-label=${name} />` },
      { name: 'system', title: 'System', text: ({ system }) => system },
      { name: 'name', title: 'Name', text: ({ name }) => name },
      { name: 'days', title: 'Days', text: ({ days }) => `${days} days`, sortValue: ({ days }) => days },
    ],
    keyOf: ({ id }) => `${id}`,
    order: [
      ['system', 'ascending'],
      ['name', 'ascending'],
    ],
    ...options,
  });
  table.setRows(rows);
  const body = element.tBodies[0] as HTMLTableSectionElement;
  // `shownRows` also counts rows that pass the filter but have yet to be drawn, while `seen` lists
  // only those that take up height. With many rows the two differ for some frames.
  const ids = () => table.shownRows.map(({ id }) => id);
  // Cell 3 is the name, after position, tick and system.
  const seen = () =>
    [...body.rows].filter(({ offsetHeight }) => offsetHeight > 0).map(({ cells }) => cells[3]?.textContent);
  return { area, element, body, table, ids, seen };
}

test('rows are ordered by two columns at first, and by any other after a click on its head', async () => {
  const { element, ids, seen } = showTable(triggers);
  expect(ids()).toEqual([3, 2, 4, 1]);
  expect(seen()).toEqual(['Light 9', 'Light 10', 'Fan <b>', 'gate']);

  const days = element.querySelector('th.days') as HTMLElement;
  await userEvent.click(days.querySelector('button') as Element);
  // By number 2, 9, 10, 100; the second click turns that round.
  expect(ids()).toEqual([4, 1, 2, 3]);
  expect(days.ariaSort).toBe('ascending');
  await userEvent.click(days.querySelector('button') as Element);
  expect(ids()).toEqual([3, 2, 1, 4]);
  expect(seen()).toEqual(['Light 9', 'Light 10', 'gate', 'Fan <b>']);
  // Only the first column of the order is marked, though several may take part in it.
  expect(element.querySelectorAll('[aria-sort]')).toHaveLength(1);
  // Position and tick have neither a text nor a sort value, so their heads hold no button.
  expect([...element.querySelectorAll('th:has(button)')].map(({ className }) => className)).toEqual([
    'system',
    'name',
    'days',
  ]);
});

test('the filter keeps rows that have every word in a column that is shown', async () => {
  const { table, ids, seen } = showTable(triggers);
  // The words may stand in different columns: `light` is in the name and `depot` in the system.
  // The surplus spaces give no empty word.
  table.filter('  LIGHT  depot');
  expect(ids()).toEqual([3, 2]);
  expect(seen()).toEqual(['Light 9', 'Light 10']);
  expect(table.rows).toHaveLength(4);

  table.showColumn('system', false);
  // `depot` stood only in the column that is now hidden, which no longer counts.
  expect(ids()).toEqual([]);
  table.filter('lıght'); // as a Turkish keyboard writes it
  table.setRow({ id: 5, system: '', name: 'Flood light', days: 1 });
  table.setRow({ id: 6, system: '', name: 'Door', days: 1 });
  // `setRow` puts new rows at the end and queues the sorting as a microtask. That was queued
  // before this line goes on, so the order is ready afterwards.
  await Promise.resolve();
  expect(ids()).toEqual([5, 3, 2]);
  expect(table.hiddenColumns).toEqual(['system']);
});

test('a row is chosen by a click or the keyboard, but not by what can be pressed in it', async () => {
  const onChoose = vi.fn(({ id }: Trigger) => table.select(`${id}`));
  const { element, body, table } = showTable(triggers, { onChoose });
  // Gives places among all rows of the body. Those that the filter hides stay in it and are
  // counted too.
  const selected = () =>
    [...body.querySelectorAll('[aria-selected=true]')].map((row) =>
      [...body.rows].indexOf(row as HTMLTableRowElement),
    );

  await userEvent.click(body.rows[1]?.cells[2] as Element);
  expect(selected()).toEqual([1]);
  await userEvent.click(body.querySelector('input') as Element);
  expect(onChoose).toHaveBeenCalledOnce();

  table.filter('mill');
  (document.activeElement as HTMLElement).blur();
  body.focus();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  // The filter leaves places 2 and 3, which are rows 4 and 1; the keys arrive at the latter.
  expect(selected()).toEqual([3]);
  // With the pointer on the rows, one that is gone would stay as an inert element and still be
  // marked as selected. Over the head it is removed at once.
  await userEvent.hover(element.querySelector('th') as Element);
  table.setRows(triggers.filter(({ id }) => id !== 1));
  expect(selected()).toEqual([]);
});

test('of hundreds of rows the first ones appear first, and those that have gone meanwhile are never drawn', async () => {
  await mouse.move({ x: 0, y: innerHeight - 1 }); // below the table
  const list = (system: string) =>
    Array.from({ length: 400 }, (_, id) => ({ id: `${system} ${id}`, system, name: `${id}`, days: 1 }));
  const names = list('').map(({ name }) => name);
  const drawn: string[] = [];
  const decorate = (_element: HTMLElement, { system }: Trigger) => void drawn.push(system);
  // Handed over backwards, so that the first batch is right only if it is chosen by order and not
  // by arrival. `decorate` runs with each drawing of a row and so counts them.
  const { body, table, seen } = showTable(list('Depot').toReversed(), { decorate });
  // Read in the same task, before the timer that makes room for the next batch can run.
  const first = seen();
  expect(first.length).toBeGreaterThan(20);
  expect(first).toEqual(names.slice(0, first.length));

  table.setRows(list('Mill'));
  await expect.poll(() => body.rows.length).toBe(400);
  expect(seen()).toEqual(names);
  // Rows of the first list that were still waiting are dropped with it. None of the second shares
  // a key with them, as the key contains the system.
  expect(drawn.filter((system) => system === 'Depot')).toHaveLength(first.length);
});

test('of 2,000 rows one that changes touches only itself, and the others keep focus, ticks and place', async () => {
  await mouse.move({ x: 0, y: innerHeight - 1 }); // below the table
  const many = Array.from({ length: 2000 }, (_, id) => ({
    id,
    system: 'Depot',
    name: `Input ${id}`,
    days: 1,
  }));
  const { area, body, table } = showTable(many);
  // Complete at once, since rows that wait to be drawn are counted as well.
  expect(table.shownRows).toHaveLength(2000);
  await expect.poll(() => body.rows.length).toBe(2000); // some hundred of them come in each frame
  const row = (index: number) => body.rows[index] as HTMLTableRowElement;
  row(1000).scrollIntoView({ block: 'center' });
  const box = row(1000).querySelector('input') as HTMLInputElement;
  box.click();
  box.focus();
  const { scrollTop } = area;
  const observer = new MutationObserver(() => undefined);
  observer.observe(area, { childList: true, subtree: true, characterData: true, attributes: true });

  const changed = row(998);
  table.setRow({ ...(many[998] as Trigger), days: 5 });
  // Days aren't part of the order here, so nothing is sorted, and the records can be taken without
  // waiting.
  const touched = observer.takeRecords().map(({ target }) => target);
  expect(touched.length).toBeGreaterThan(0);
  expect(touched.filter((target) => !changed.contains(target))).toEqual([]);

  // One that goes to another place moves alone, and takes its focus and its tick along.
  table.setRow({ ...(many[1000] as Trigger), name: 'Input 1003a' });
  // The sorting runs before this goes on, but the observer gets its records of the move only
  // later, so `takeRecords` still finds them.
  await Promise.resolve();
  const moved = observer.takeRecords().flatMap(({ removedNodes }) => [...removedNodes]);
  expect(moved.filter((node) => node instanceof HTMLTableRowElement)).toEqual([box.closest('tr')]);
  // `1003a` belongs right after 1003. As the row leaves place 1000, those up to 1003 each go up by
  // one, and 1003 becomes free.
  expect(box.closest('tr')).toBe(row(1003));
  expect(box.checked).toBe(true);
  expect(document.activeElement).toBe(box);
  expect(area.scrollTop).toBe(scrollTop);
});

test('rows that change together are put into their places once', async () => {
  await mouse.move({ x: 0, y: innerHeight - 1 });
  const { body, table } = showTable(triggers, { order: [['days', 'ascending']] });
  const observer = new MutationObserver(() => undefined);
  observer.observe(body, { childList: true });
  for (const trigger of triggers) table.setRow({ ...trigger, days: trigger.days + 1000 }); // each alone would go to the end
  await Promise.resolve();
  // The days become 1009, 1010, 1100 and 1002, which is the same order as before. Sorting once at
  // the end therefore moves nothing, while sorting after each row would.
  expect(observer.takeRecords()).toEqual([]);
});

test('what the user aims at stays where it is, whatever happens to the rows', async () => {
  const { area, element, body, table, ids, seen } = showTable(triggers);
  const nameOf = (id: number) => triggers.find((trigger) => trigger.id === id) as Trigger;
  const under = () => {
    const { x, y } = middleOf(body.rows[1] as Element);
    return document.elementFromPoint(x, y)?.closest('tr')?.cells[3]?.textContent;
  };
  await userEvent.click(element.querySelector('th.days button') as Element);
  table.filter('days');
  await userEvent.hover(body.rows[1] as Element);
  expect(ids()).toEqual([4, 1, 2, 3]);

  // A new state neither moves a row nor hides it.
  table.setRow({ ...nameOf(4), days: 500 });
  table.filter('mill');
  table.setRow({ ...nameOf(1), system: 'Quay' });
  // The first row keeps its place in spite of 500 days, and `gate` stays although `Quay` no longer
  // fits the filter: a new state isn't held against the filter until the user acts.
  expect(seen()).toEqual(['Fan <b>', 'gate']);
  table.filter('');

  // Nor does one that comes or goes, until the pointer has left.
  const others = triggers.filter(({ id }) => id !== 4);
  table.setRows([{ id: 5, system: '', name: 'New', days: 0 }, ...others]);
  // Row 4 is gone, but its inert element still fills the first place, so `gate` doesn't slip from
  // under the pointer. The new row waits at the end, although its 0 days would put it first.
  expect(under()).toBe('gate');
  expect(ids()).toEqual([1, 2, 3, 5]);
  await userEvent.hover(element.querySelector('th.days') as Element);
  await expect.poll(seen).toEqual(['New', 'gate', 'Light 10', 'Light 9']);

  table.setRow({ ...nameOf(1), days: 200 });
  // The pointer has left the rows but not yet counts as away, so 200 days move nothing. Sorting
  // then reads all values anew: 0, 10, 100, 200.
  expect(ids()).toEqual([5, 1, 2, 3]);
  table.sort([['days', 'ascending']]);
  expect(ids()).toEqual([5, 2, 3, 1]);
  table.setRow({ ...nameOf(1), days: 1 });
  area.hidden = true;
  // The table needs to notice that it is out of sight. Only when the pointer counts as away does
  // drawing a row take over its new sort value, here 1 day, which puts it before 10.
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
  table.setRows(table.rows);
  expect(ids()).toEqual([5, 1, 2, 3]);
});

test('a press means what the box has said when it began', async () => {
  let isOn = true;
  const wanted = vi.fn();
  const { body, table } = showTable(triggers.slice(0, 1), {
    columns: [
      {
        name: 'tick',
        title: 'On',
        cell: () =>
          html`<input
            type="checkbox"
            .checked=${live(isOn)}
            @change=${({ target }: Event) => wanted((target as HTMLInputElement).checked)}
          />`,
      },
    ],
  });
  const box = body.querySelector('input') as HTMLInputElement;
  const place = middleOf(box);
  await mouse.move(place);
  await mouse.down(place);
  isOn = false;
  // Draws every row except the pressed one. Were the box unticked now, the release would tick it
  // and report `true`, the opposite of what the user meant.
  table.setRows(table.rows);
  await mouse.up(place);
  await expect.poll(() => wanted.mock.calls).toEqual([[false]]);

  await mouse.down(place);
  isOn = true;
  table.setRows(table.rows);
  expect(box.checked).toBe(false);
  // Released elsewhere, the press makes no click, and the row catches up with the state that it
  // missed.
  await mouse.up({ x: place.x, y: place.y + 200 });
  await expect.poll(() => box.checked).toBe(true);
});

test('the head stays in sight, and the rows are counted as they are shown', () => {
  const { area, element, table } = showTable(
    Array.from({ length: 50 }, (_, id) => ({ ...(triggers[0] as Trigger), id, name: `${id}` })),
  );
  area.scrollTop = 500;
  expect(element.querySelector('th')?.getBoundingClientRect().top).toBe(area.getBoundingClientRect().top);
  table.filter('4');
  // 4, 14, 24, 34 and 44, and the other nine from 40 to 49. No other column that is searched holds
  // a 4.
  expect(table.shownRows).toHaveLength(14);
});
