import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { playState } from '../../core/types';
import { loadLate } from '../../kit/loadLate';
import { showAlert, waitForAlerts } from '../../kit/modal/showAlert';
import { may } from '../../state/rights';
import { readExportChoice } from './exportChoice';

/** Exports what has been searched, and hands over the files. */
export class VideoExportDialog {
  #isOpen = false;

  constructor() {
    subscribe('showVideoExportDialog', (format) => {
      if (!this.#isOpen) void this.#open(format);
    });
  }

  async #open(format?: string): Promise<void> {
    const choice = readExportChoice();
    if (!choice) return showAlert(_('There is nothing to export.'));
    if (!may('export', choice.server)) {
      return showAlert(_('You do not have permission to export video.'));
    }
    this.#isOpen = true;
    const forget = () => {
      this.#isOpen = false;
    };
    publish('changePlayState', playState.pause);
    const waiting = new AbortController();
    const { signal } = waiting;
    const withdraw = () => {
      waiting.abort();
      forget();
    };
    // Whoever has gone on to something else would take it for a dialog of that.
    for (const name of ['retrieveSearchMetadata', 'searchInputsSet', 'modeChange'] as const) {
      subscribe(name, withdraw, signal);
    }
    const loaded = await loadLate(() => import('./openExportDialog'));
    await waitForAlerts(); // an address may open it while another message tells what it has lost
    if (signal.aborted) return;
    if (!loaded) return withdraw();
    waiting.abort();
    loaded.openExportDialog(choice, format, forget);
  }
}
