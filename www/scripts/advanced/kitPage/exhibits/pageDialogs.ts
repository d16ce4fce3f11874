import { html, render } from 'lit-html';
import { publish, subscribe } from '../../core/bus';
import { Dialog, dialogTitle } from '../../kit/Dialog';
import type { Exhibit } from '../Exhibit';

const dialogs = [
  { name: 'ptz', title: 'Container Yard', picture: 'pan_tilt_zoom', left: 300, leastSize: undefined },
  {
    name: 'triggers',
    title: 'Soft Triggers',
    picture: 'toggle_on',
    left: 420,
    leastSize: { width: 275, height: 120 },
  },
] as const;

const exhibit: Exhibit = {
  title: 'Page dialogs',
  show(place) {
    render(
      html`
        <div class="cases">
          ${dialogs.map(
            ({ name, title, leastSize }) => html`
              <span>${title}, ${leastSize ? 'resizable down to 275 x 120 pixels' : 'of a fixed size'}</span>
              <button class="fill" @click=${() => publish('showDialog', name)}>Show</button>
            `,
          )}
          <span>What was reported last</span><output></output>
        </div>
        ${dialogs.map(
          ({ name, title, picture, left }) => html`
            <div id=${name} class="pageDialog" style=${`left: ${left}px; top: 250px; width: 320px; height: 200px`} hidden>
              ${dialogTitle(picture, title)}
              <p style="flex: 1; padding: 16px; overflow: auto">The one that was pressed last lies on top.</p>
            </div>
          `,
        )}
      `,
      place,
    );
    const tell = (text: string) => {
      const output = place.querySelector('output');
      if (output) output.textContent = text;
    };
    for (const { name, leastSize } of dialogs) {
      new Dialog({
        node: name,
        name,
        leastSize,
        onResize: ({ width, height }) => tell(`${width} x ${height}`),
      });
    }
    subscribe('dialogShown', (name) => tell(`Shown: ${name}`));
    subscribe('dialogHidden', (name) => tell(`Hidden: ${name}`));
  },
};
export default exhibit;
