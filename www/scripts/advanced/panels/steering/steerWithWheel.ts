import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import type { Hold } from './Hold';
import { moveContent } from './moving';
import type { PanelContent } from './PanelContent';

/** Milliseconds for which one turn of the wheel zooms, and after which the next one that way counts. */
const ptzHoldTime = 500;

/** Lets the wheel zoom what a panel shows. */
export function steerWithWheel(content: PanelContent, panel: HTMLElement, signal?: AbortSignal): void {
  /** Where it zooms at the moment. */
  let zoom: { readonly direction: string; readonly hold?: Hold } | undefined;
  const stop = () => {
    zoom?.hold?.end();
    zoom = undefined;
  };
  const onWheel = (event: WheelEvent) => {
    if (event.deltaY === 0 || !content.isSteerable) return;
    event.preventDefault();
    const direction = event.deltaY < 0 ? ptzDirections.zoomIn : ptzDirections.zoomOut;
    if (zoom?.direction === direction) return;
    zoom = { direction, hold: moveContent(content, direction) };
    setTimeout(stop, ptzHoldTime);
  };
  panel.addEventListener('wheel', onWheel, { passive: false, signal });
}
