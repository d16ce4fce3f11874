import type { Camera } from '../../../api-v2/video/Camera';
import type { ThumbnailSearchInfo } from '../../../api-v2/video/ThumbnailSearch';
import { publish, subscribe } from '../../core/bus';
import { getInterval, timeString } from '../../core/dates';
import { maximumSearchTimeMs, minimumSearchTimeMs } from '../../core/limits';
import { state } from '../../state/state';
import { createNoVideoNotice } from '../noVideoNotice';

/** Spreads what a thumbnail search has found over the panels, each of which stands for a part of its time. */
export class ThumbnailFrames {
  #searched: { readonly camera: Camera; readonly start: Date; readonly end: Date } | undefined;

  constructor(readonly container: HTMLElement) {
    subscribe('thumbnailSearchCreated', ({ camera, framesInfo }, start, end, interval) => {
      this.#searched = camera ? { camera, start, end } : undefined;
      showFrames(framesInfo, start.getTime() / 1000, interval);
      this.#limitZoom(end.getTime() - start.getTime());
    });
    subscribe('serverLoggedOut', ({ server }) => {
      if (this.#searched?.camera.server.id === server.id) this.#searched = undefined;
    });
  }

  /** Searches the same time once more, for a layout with more panels or fewer. */
  searchAgain(): void {
    if (!this.#searched) return;
    const { camera, start, end } = this.#searched;
    const { layout } = state.currentPanelItems;
    publish('destroyThumbnailSearch', layout.length);
    publish('createThumbnailSearch', camera, start, end, getInterval(start, end, layout));
  }

  /** @param span in milliseconds */
  #limitZoom(span: number): void {
    const limits = { zoomIn: span <= minimumSearchTimeMs, zoomOut: span > maximumSearchTimeMs };
    for (const [name, isReached] of Object.entries(limits)) {
      for (const button of this.container.querySelectorAll(`.VideoPanel .${name}`)) {
        button.classList.toggle('disabled', isReached);
      }
    }
  }
}

/** @param start in seconds since 1970, as the interval is in seconds */
function showFrames(found: readonly ThumbnailSearchInfo[], start: number, interval: number): void {
  const attached: ThumbnailSearchInfo[] = [];
  for (let panel = 0; panel < state.currentPanelItems.layout.length; panel++) {
    const from = start + interval * panel;
    const frame = found.find(({ frameTimestamp: time }) => time >= from && time <= from + interval);
    if (frame) {
      attached.push(frame);
      publish('attachItemPanel', panel, frame);
      publish('showOsd', panel);
      publish('setThumbnailTimestampOsd', panel, timeString(new Date(frame.frameTimestamp * 1000)));
    } else {
      if (state.currentPanelItems.items[panel] !== -1) publish('detachItemPanel', panel); // from an earlier search
      publish('setTextOsd', panel, createNoVideoNotice(), 'middle-center');
      publish('setThumbnailTimestampOsd', panel, '');
    }
  }
  publish('attachedThumbnailFrames', attached);
}
