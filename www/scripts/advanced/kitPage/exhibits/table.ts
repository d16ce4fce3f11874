/*
 * Shows a long table of made-up systems that can be filtered, can lose a column and changes while
 * somebody looks at it. The markup is rendered first, then the Table is built on the node in it
 * and given its rows. The two handlers and the timer work on that one table, and the handlers have
 * the count of shown rows written anew.
 */
import { html, render } from 'lit-html';
import { Table } from '../../kit/table/Table';
import type { Exhibit } from '../Exhibit';

type System = { id: number; name: string; address: string; days: number; status: string };

const names = ['Harbour Depot', 'Old Mill', 'Test Room', 'North Quay', 'Customs Hall'];
/**
 * Everything follows from the id, so each load shows the same rows. The id 7 gives Test Room 2 (7
 * % 5 is 2, and 7 / 5 rounds down to 1), 259 days, and no connection, as 7 is a multiple of 7. The
 * last part of the address runs from 1 to 250, then the third one grows by one.
 */
const createSystem = (id: number): System => ({
  id,
  name: `${names[id % names.length]} ${Math.floor(id / names.length) + 1}`,
  address: `10.0.${Math.floor(id / 250)}.${(id % 250) + 1}`,
  days: (id * 37) % 400,
  status: id % 7 === 0 ? 'Not Connected.' : 'Connected',
});

const statusOf = ({ status }: System) =>
  html`<span class=${status === 'Connected' ? 'good' : 'note'}>${status}</span>`;

/** 2,000 rows, of which one changes every half second wherever the user has scrolled. */
function show(place: HTMLElement): void {
  const systems = Array.from({ length: 2000 }, (_, id) => createSystem(id));
  // The handlers named here use table and count, which are set only further down. That works
  // because they run on input, after show is through.
  render(
    html`
      <p class="line">
        <label class="filter"><input type="search" placeholder="Filter" aria-label="Filter" @input=${onFilter}></label>
        <label class="line"><input type="checkbox" checked @change=${onColumn}>Address</label>
        <output></output>
      </p>
      <div style="height: 480px; margin-top: 16px; overflow: auto"><table></table></div>
    `,
    place,
  );
  const element = place.querySelector('table') as HTMLTableElement;
  const count = place.querySelector('output') as HTMLOutputElement;

  const table = new Table<System>(element, {
    columns: [
      { name: 'position', title: '', isPosition: true },
      { name: 'tick', title: '', cell: ({ name }) => html`<input type="checkbox" aria-label=${name}>` },
      { name: 'name', title: 'Name', text: ({ name }) => name },
      { name: 'address', title: 'Address', text: ({ address }) => address },
      { name: 'status', title: 'Status', text: ({ status }) => status, cell: statusOf },
      { name: 'days', title: 'Recorded days', text: ({ days }) => `${days}`, sortValue: ({ days }) => days },
    ],
    keyOf: ({ id }) => `${id}`,
    order: [
      ['status', 'descending'],
      ['name', 'ascending'],
    ],
    // The row is selected by its key, so this has to be built as in keyOf.
    onChoose: ({ id }) => table.select(`${id}`),
  });
  table.setRows(systems);
  tellCount();

  function onFilter({ target }: InputEvent) {
    table.filter((target as HTMLInputElement).value);
    tellCount();
  }
  function onColumn({ target }: Event) {
    table.showColumn('address', (target as HTMLInputElement).checked);
    tellCount();
  }
  function tellCount() {
    count.value = `${table.shownRows.length} of ${table.rows.length}`;
  }

  setInterval(() => {
    const system = systems[Math.floor(Math.random() * systems.length)];
    // Object.assign changes the object in systems itself, so the days keep adding up. The id
    // stays, and with it the key by which the row is known.
    if (system) table.setRow(Object.assign(system, { days: system.days + 1 }));
  }, 500);
}

export default { title: 'Table', show } satisfies Exhibit;
