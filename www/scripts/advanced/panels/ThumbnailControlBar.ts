/*
 * Turns clicks on the buttons of a thumbnail panel into `thumbnailPlay` or `thumbnailZoom`
 * messages. The zoom needs the interval of the latest search, which the bus listener leaves in a
 * variable that the click handler shares.
 */
import { ThumbnailSearchInfo } from '../../api-v2/video/ThumbnailSearchInfo';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { state } from '../state/state';

type ThumbnailControlConfig = { panelNode: HTMLElement; panelId: PanelIndex; signal?: AbortSignal };

/** The buttons below the frames of a thumbnail search, for one panel. */
export class ThumbnailControlBar {
  constructor({ panelNode, panelId, signal }: ThumbnailControlConfig) {
    /** From one frame to the next, in seconds. */
    let interval = 0;
    subscribe(
      'thumbnailSearchCreated',
      (_search, _start, _end, created) => {
        interval = created;
      },
      signal,
    );
    const onClick = ({ target }: MouseEvent) => {
      const button = target instanceof Element && target.closest('.thumbnailOsdContainer button');
      // Looked up at each click, since every search may put another frame here; an empty panel
      // (-1), a camera or a map ends at the `instanceof` below.
      const frame = state.currentPanelItems.items[Number(panelId)];
      if (!button || button.matches(':disabled') || !(frame instanceof ThumbnailSearchInfo)) return;
      if (button.matches('.Play')) publish('thumbnailPlay', frame);
      else publish('thumbnailZoom', frame, interval, button.matches('.zoomIn'));
    };
    panelNode.addEventListener('click', onClick, { signal });
  }
}
