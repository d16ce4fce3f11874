import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { searchMode } from '../../core/types';
import { getSearched } from '../../state/searched';
import { state } from '../../state/state';

/**
 * Clears the panels for the thumbnails of another camera or span. Thumbnails show one camera, so there are none, and no row of
 * it, while the user has yet to choose which.
 */
export class ThumbnailPanels {
  readonly #rows: Element | null;

  constructor(rows: Element | null) {
    this.#rows = rows;
    subscribe('searchInputsSet', () => this.#showRows());
    subscribe('searchModeUpdated', (kind) => {
      this.#showRows();
      if (kind === searchMode.thumbnail) this.#begin();
    });
    subscribe('thumbnailSearchDestroyed', awaitThumbnails);
    this.#showRows();
  }

  #showRows(): void {
    const isHidden = state.modes.search === searchMode.thumbnail && !getSearched();
    this.#rows?.classList.toggle('hide', isHidden);
  }

  #begin(): void {
    const { length } = state.currentPanelItems.layout;
    publish('destroyThumbnailSearch', length);
    if (getSearched()) return;
    for (let panel = 0; panel < length; panel++) publish('setTextOsd', panel, '');
  }
}

function awaitThumbnails(panels: number): void {
  for (let panel = 0; panel < panels; panel++) {
    publish('detachItemPanel', panel);
    publish('showOsd', panel);
    const text = document.createElement('span');
    text.className = 'acquiringVideoOsd';
    text.textContent = _('Acquiring');
    publish('setTextOsd', panel, text, 'middle-center');
    publish('setThumbnailTimestampOsd', panel, '');
  }
}
