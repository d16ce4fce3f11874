/*
 * Opens dialogs of the kit, one for each button in a table of cases. Some openers keep the handle
 * that `openModal` returns, to change buttons and content while the dialog is open; the others
 * only open it or ask for an alert or a question. Results go through `tell` into the one output of
 * the page, where each report replaces the one before.
 */
import { html, render } from 'lit-html';
import { askToConfirm } from '../../kit/modal/askToConfirm';
import { type ModalSize, openModal } from '../../kit/modal/openModal';
import { showAlert } from '../../kit/modal/showAlert';
import type { Exhibit } from '../Exhibit';

/** Three steps, as when video is exported: to choose, to wait, and to fetch the result. */
function openSteps(tell: (text: string) => void) {
  // The handlers may name `dialog` and `timer` before these are set, because they run only after
  // `openModal` has returned. `start` is a function declaration, so it exists from the beginning.
  const dialog = openModal({
    title: 'Export Video',
    content: html`<label class="field">Format<select><option>PS File</option></select></label>`,
    buttons: {
      start: { text: 'Export', onPress: start },
      end: { text: 'Cancel', onPress: () => askToConfirm('Stop the export?', dialog.close) },
    },
    onClosed: (by) => {
      // Without this, a dialog closed during the export would still be changed when the two
      // seconds are over. Before the start `timer` is undefined, and clearing that does nothing.
      clearTimeout(timer);
      tell(`Closed by: ${by}`);
    },
  });
  let timer: ReturnType<typeof setTimeout> | undefined;

  function start() {
    // Keeps a second press from starting a second timer, of which `onClosed` could clear only the
    // later one.
    dialog.changeButton('start', { disabled: true });
    dialog.changeContent(html`<p>Exporting…</p><progress aria-label="Export"></progress>`);
    timer = setTimeout(() => {
      dialog.changeContent(html`<p>The export is ready.</p>`);
      dialog.changeButton('start', { hidden: true });
      // From here on the button closes at once; until then it asks first, and the timer runs on
      // while the question is open.
      dialog.changeButton('end', { text: 'Close', onPress: dialog.close });
    }, 2000);
  }
}

/** A field that must be filled before Enter or "OK" does anything. */
function openForm(tell: (text: string) => void) {
  let name = '';
  const onInput = ({ target }: InputEvent) => {
    name = (target as HTMLInputElement).value;
    // Runs at each input, so emptying the field disables the button again. A single space counts
    // as a name.
    dialog.changeButton('ok', { disabled: name === '' });
  };
  const dialog = openModal({
    title: 'Log In',
    content: html`<label class="field">Username<input autocomplete="off" @input=${onInput}></label>`,
    buttons: { ok: { text: 'OK', disabled: true }, cancel: { text: 'Cancel' } },
    onClosed: (by) => tell(`Closed by: ${by}; the name is "${name}"`),
  });
}

/**
 * Takes the size when the table of cases is built, and gives back what the click calls. The text
 * has 1380 characters, enough to press against the limits of the small sizes.
 */
const openSized = (size: ModalSize) => () =>
  openModal({
    title: 'A size of its own',
    content: html`${'A text that is long enough for several lines. '.repeat(30)}`,
    buttons: { ok: { text: 'OK' } },
    size,
  });

function openAbove() {
  openModal({
    title: 'Below',
    content: html`<button class="text" @click=${() => showAlert('Escape closes this one first.')}>Alert</button>`,
  });
}

const exhibit: Exhibit = {
  title: 'Modal dialogs',
  show(place) {
    const tell = (text: string) => {
      const output = place.querySelector('output');
      if (output) output.textContent = text;
    };
    const borrowed = () => {
      const content = place.querySelector<HTMLElement>('#borrowed');
      // Hands over the element itself, not a copy. It is looked up at each click, and nothing
      // opens while it isn't in `place`.
      if (content) openModal({ title: 'An element of the page', content, buttons: { ok: { text: 'OK' } } });
    };
    const alerts = () => {
      // Three calls in a row, without waiting for an answer; the last two have the same text.
      for (const text of ['The first.\nIt has two lines.', 'The second.', 'The second.']) showAlert(text);
    };
    const cases: readonly [name: string, open: () => void][] = [
      ['Buttons that change', () => openSteps(tell)],
      ['A form, sent by Enter', () => openForm(tell)],
      ['275 x 360 pixels, no more', openSized({ width: 275, height: 360 })],
      ['610 pixels wide, at most 300 high', openSized({ width: 610, maxHeight: 300 })],
      ['At least 500 pixels wide', openSized({ minWidth: 500 })],
      ['An alert above a dialog', openAbove],
      ['Two alerts, one asked for twice', alerts],
      [
        'A question',
        () =>
          askToConfirm(
            'Delete "Yard"?',
            () => tell('Yes'),
            () => tell('No'),
          ),
      ],
      ['An element of the page', borrowed],
    ];
    render(
      html`
        <div class="cases">
          ${cases.map(([name, open]) => html`<span>${name}</span><button class="fill" @click=${open}>Open</button>`)}
          <span>What was reported last</span><output></output>
          <span>Lent to the last dialog</span><p id="borrowed">An element that comes back.</p>
        </div>
      `,
      place,
    );
  },
};
export default exhibit;
