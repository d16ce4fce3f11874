/*
 * Loads the notices anew on each `displayLicenseDialog`, puts them into an element of the page and
 * shows that in a modal. When loading fails, an alert appears instead and the dialog stays as it
 * was.
 */
import { pages } from '../../api-v2/head/pages';
import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { fetchMarkup } from '../core/fetchMarkup';
import { _ } from '../core/texts';
import { openModal } from '../kit/modal/openModal';
import { showAlert } from '../kit/modal/showAlert';

/** Shows the notices about the open-source libraries in the client, which the web service keeps. */
export class LicenseDialog {
  readonly #content: HTMLElement;
  #isOpen = false;

  constructor({ node = 'licenses' }: NodeConfig = {}) {
    this.#content = elementOf(node);
    subscribe('displayLicenseDialog', () => this.#open());
  }

  async #open(): Promise<void> {
    const notices = await fetchMarkup(pages.license).catch(() => undefined);
    if (notices === undefined) return showAlert(_('The notices could not be loaded.'));
    const container = this.#content.querySelector('.licensesContainer');
    if (container) container.innerHTML = notices;
    // Asked for again while open, the dialog only gets fresh content. Nothing is awaited between
    // this check and the flag being set below, so two requests that load at the same time still
    // open one modal.
    if (!this.#isOpen) {
      openModal({
        title: _('Open-source notices'),
        size: { width: 610, maxHeight: 500 },
        content: this.#content,
        buttons: { ok: { text: 'OK' } }, // in every language
        onClosed: () => {
          this.#isOpen = false;
          container?.replaceChildren();
        },
      });
    }
    this.#isOpen = true;
    publish('licenseDialogDisplayed');
  }
}
