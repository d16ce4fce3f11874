/*
 * Draws an exhibit of two page dialogs, one of a fixed size and one that can be resized and holds
 * a table with a filter. The markup is rendered first, with both dialogs hidden, and then each is
 * given to Dialog by its id. The buttons don't reach for the dialogs: they publish a name on the
 * bus, and what the bus and onResize report is written into the output.
 */
import { html, render } from 'lit-html';
import { publish, subscribe } from '../../core/bus';
import { Dialog, dialogTitle } from '../../kit/Dialog';
import { Table } from '../../kit/table/Table';
import type { Exhibit } from '../Exhibit';

type Trigger = { system: string; name: string };

/**
 * Four names at three systems each make twelve rows.
 */
const triggers = ['Open Main Gate', 'Siren', 'Yard Lights', 'Door Opener'].flatMap((name) =>
  ['Harbour Depot', 'Old Mill', 'Test Room'].map((system) => ({ system, name })),
);

/** A tool window of a fixed size. */
const drawer = () => html`
  <div id="drawer" class="pageDialog" style="left: 300px; top: 250px; width: 260px" hidden>
    ${dialogTitle('pan_tilt_zoom', 'Container Yard')}
    <p style="padding: 16px">The one that was pressed last lies on top.</p>
  </div>
`;

/** A table that fills what the dialog leaves of its height. */
const tableDialog = () => html`
  <div id="triggers" class="pageDialog" style="left: 420px; top: 300px; width: 540px; height: 300px" hidden>
    ${dialogTitle('toggle_on', 'Soft Triggers')}
    <p class="line" style="padding: 8px 16px">
      <span class="note">Tick a trigger to hold it on.</span>
      <label class="filter end"><input type="search" placeholder="Filter" aria-label="Filter"></label>
    </p>
    <div style="flex: 1; min-height: 0; overflow: auto"><table></table></div>
  </div>
`;

function fillTable(place: HTMLElement): void {
  const element = place.querySelector('table');
  if (!element) return;
  const table = new Table<Trigger>(element, {
    columns: [
      { name: 'tick', title: 'On', cell: ({ name }) => html`<input type="checkbox" aria-label=${name}>` },
      { name: 'system', title: 'System', text: ({ system }) => system },
      { name: 'name', title: 'Trigger', text: ({ name }) => name },
    ],
    // A name alone occurs three times, so the system goes into the key: Harbour Depot/Siren and
    // Old Mill/Siren are two rows.
    keyOf: ({ system, name }) => `${system}/${name}`,
    order: [
      ['system', 'ascending'],
      ['name', 'ascending'],
    ],
  });
  table.setRows(triggers);
  // The search field is the first input in document order, since it stands above the table, whose
  // rows have checkboxes of their own.
  place.querySelector('input')?.addEventListener('input', ({ target }) => {
    table.filter((target as HTMLInputElement).value);
  });
}

const exhibit: Exhibit = {
  title: 'Page dialogs',
  show(place) {
    // The name that a button publishes has to be the one that its Dialog is given below.
    const opener = (name: string) => html`
      <button class="fill" @click=${() => publish('showDialog', name)}>Show</button>
    `;
    // This comes before the dialogs and the table are set up, as they work on the nodes that it
    // creates.
    render(
      html`
        <div class="cases">
          <span>Of a fixed size</span>${opener('drawer')}
          <span>Resizable down to 275 x 120 pixels</span>${opener('triggers')}
          <span>What was reported last</span><output></output>
        </div>
        ${drawer()}${tableDialog()}
      `,
      place,
    );
    const tell = (text: string) => {
      const output = place.querySelector('output');
      if (output) output.value = text;
    };
    new Dialog({ node: 'drawer', name: 'drawer' });
    new Dialog({
      node: 'triggers',
      name: 'triggers',
      leastSize: { width: 275, height: 120 },
      onResize: ({ width, height }) => tell(`${width} x ${height}`),
    });
    fillTable(place);
    subscribe('dialogShown', (name) => tell(`Shown: ${name}`));
    subscribe('dialogHidden', (name) => tell(`Hidden: ${name}`));
  },
};
export default exhibit;
