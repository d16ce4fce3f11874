import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { searchMode } from '../../core/types';
import { state } from '../../state/state';

/**
 * Clears the panels for the thumbnails of another camera or span. Thumbnails show one camera, so there are none, and no row of
 * it, while the user has yet to choose which.
 */
export class ThumbnailPanels {
  readonly #rows: Element | null;
  /** The first camera of the search. */
  #camera: Camera | null = null;

  constructor(rows: Element | null) {
    this.#rows = rows;
    subscribe('searchMetadataRetrieved', ({ cameras }) => {
      this.#camera = cameras[0]?.instance ?? null;
      this.#showRows();
    });
    subscribe('searchInputsSet', () => this.#showRows());
    subscribe('serverLoggedOut', ({ server }) => {
      if (this.#camera?.server.id === server.id) this.#camera = null;
    });
    subscribe('searchModeUpdated', (kind) => {
      this.#showRows();
      if (kind === searchMode.thumbnail) this.#begin();
    });
    subscribe('thumbnailSearchDestroyed', awaitThumbnails);
    this.#showRows();
  }

  get #isCameraChosen(): boolean {
    const { cameras, audio } = state.searched;
    const isOpen =
      cameras.thumbnail.items.length === 0 && cameras.timeline.items.length + audio.items.length > 1;
    return this.#camera !== null && !isOpen;
  }

  #showRows(): void {
    const isHidden = state.modes.search === searchMode.thumbnail && !this.#isCameraChosen;
    this.#rows?.classList.toggle('hide', isHidden);
  }

  #begin(): void {
    const { length } = state.currentPanelItems.layout;
    publish('destroyThumbnailSearch', length);
    if (this.#isCameraChosen) return;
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
