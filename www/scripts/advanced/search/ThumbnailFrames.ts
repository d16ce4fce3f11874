import { html, type TemplateResult } from 'lit-html';
import type { ThumbnailSearchInfo } from '../../api-v2/video/ThumbnailSearchInfo';
import { publish, subscribe } from '../core/bus';
import { dateString, getInterval, timeString } from '../core/dates';
import { getSearchClock, getSearched } from '../state/searched';
import { state } from '../state/state';
import { areThumbnailsShown } from './run/panels';

type Found = {
  readonly frames: readonly ThumbnailSearchInfo[];
  /** In seconds since 1970. */
  readonly start: number;
  /** The seconds for which each panel stands. */
  readonly interval: number;
};

/** Spreads what a thumbnail search has found over the panels, each of which stands for a part of its time. */
export class ThumbnailFrames {
  /** What no panel has shown yet. */
  #found: Found | undefined;

  constructor() {
    subscribe('thumbnailSearchCreated', ({ framesInfo }, start, _end, interval) => {
      this.#found = { frames: framesInfo, start: Math.floor(start.getTime() / 1000), interval }; // as the frames have them
      this.#showFound();
    });
    subscribe('panelLayoutChanged', () => this.#showFound());
    subscribe('changePanelLayout', () => this.#searchAgain());
    for (const name of ['destroyThumbnailSearch', 'searchInputsSet'] as const) {
      subscribe(name, () => {
        this.#found = undefined;
      });
    }
  }

  /** Searches the same time once more, for a layout with more panels or fewer. */
  #searchAgain(): void {
    if (!areThumbnailsShown()) return;
    const { layout } = state.currentPanelItems;
    publish('destroyThumbnailSearch', layout.length);
    const searched = getSearched();
    const [camera] = searched?.cameras ?? [];
    if (!searched || !camera) return;
    const { start, end } = searched;
    publish('createThumbnailSearch', camera, start, end, getInterval(start, end, layout));
  }

  /** The user may have gone to other panels while the search went on. */
  #showFound(): void {
    if (!this.#found || !areThumbnailsShown()) return;
    const found = this.#found;
    this.#found = undefined;
    showFrames(found);
  }
}

/** Names the day, too, where the search goes over several. A small frame has no room for it. */
function textOf(time: Date): string | TemplateResult {
  const clock = getSearchClock();
  const { start = time, end = time } = getSearched() ?? {};
  const isOneDay = dateString(start, clock) === dateString(end, clock);
  const text = timeString(time, clock);
  return isOneDay ? text : html`<span class="day">${dateString(time, clock)} </span>${text}`;
}

function showFrames({ frames, start, interval }: Found): void {
  const attached: ThumbnailSearchInfo[] = [];
  for (let panel = 0; panel < state.currentPanelItems.layout.length; panel++) {
    const from = start + interval * panel;
    const frame = frames.find(({ frameTimestamp: time }) => time >= from && time <= from + interval);
    if (frame) {
      attached.push(frame);
      publish('attachItemPanel', panel, frame);
      publish('showOsd', panel);
      publish('setThumbnailTimestampOsd', panel, textOf(new Date(frame.frameTimestamp * 1000)));
    } else {
      if (state.currentPanelItems.items[panel] !== -1) publish('detachItemPanel', panel); // from an earlier search
      publish('displayNoVideo', panel);
      publish('setThumbnailTimestampOsd', panel, '');
    }
  }
  publish('attachedThumbnailFrames', attached);
}
