/*
 * Puts a title and an empty content box into a given element and makes a dialog of it. Requests
 * and notices travel over the bus: 'showSoftTriggersDialog' is passed on as 'showDialog' with this
 * dialog's name, and 'dialogShown' and 'dialogHidden' with that name reach `#follow`. There the
 * table is loaded on first need and told whether anybody sees it.
 */
import { html, render } from 'lit-html';
import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import { Dialog, dialogTitle } from '../kit/Dialog';
import { loadLate } from '../kit/loadLate';
import type { SoftTriggersTable } from './SoftTriggersTable';

/** By this name messages show and hide the dialog. */
export const softTriggersDialog = 'softTriggersDialog';

/** In pixels. */
const LEAST_SIZE = { width: 275, height: 120 };

/** The table of soft triggers, in a dialog beside the video. The table itself comes when it is first opened. */
export class SoftTriggersDialog {
  readonly #node: HTMLElement;
  readonly #content = document.createElement('div');
  #table: SoftTriggersTable | undefined;
  #isOpen = false;

  constructor({ node }: NodeConfig) {
    this.#node = elementOf(node);
    this.#content.className = 'dialogContent';
    render(html`${dialogTitle('toggle_on', _('Soft Triggers'))}${this.#content}`, this.#node);
    const tellSize = ({ width, height }: { width: number; height: number }) =>
      publish('triggerDialogSizeChange', height, width);
    new Dialog({ node: this.#node, name: softTriggersDialog, leastSize: LEAST_SIZE, onResize: tellSize });

    subscribe('changeTriggerDialogSize', (height, width) => {
      // A wish for 200 by 300 becomes 275 by 300, and this corrected size is what `tellSize`
      // reports.
      const size = {
        width: Math.max(width, LEAST_SIZE.width),
        height: Math.max(height, LEAST_SIZE.height),
      };
      const { style } = this.#node;
      Object.assign(style, { width: '', height: '' }); // what the user has dragged
      style.setProperty('--width', `${size.width}px`);
      style.setProperty('--height', `${size.height}px`);
      tellSize(size);
    });
    subscribe('showSoftTriggersDialog', () => publish('showDialog', softTriggersDialog));
    subscribe('dialogShown', (name) => name === softTriggersDialog && this.#follow(true));
    subscribe('dialogHidden', (name) => name === softTriggersDialog && this.#follow(false));
  }

  async #follow(isOpen: boolean): Promise<void> {
    this.#isOpen = isOpen;
    if (isOpen && !this.#table) {
      const loaded = await loadLate(() => import('./SoftTriggersTable'));
      if (!loaded) return publish('hideDialog', softTriggersDialog); // the next click tries again
      // Two openings in a row may both wait for the module; the second to arrive keeps the table
      // of the first.
      this.#table ??= new loaded.SoftTriggersTable(this.#content);
    }
    // Not the parameter: the dialog may have been closed while the module was loading, and a table
    // told `true` would then go on asking the systems.
    this.#table?.follow(this.#isOpen);
  }
}
