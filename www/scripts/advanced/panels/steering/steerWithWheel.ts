import { followWheel } from '@brinmoor/presses';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { moveContent, takeHold } from './moving';
import type { PanelContent } from './PanelContent';

/** Milliseconds for which one turn of the wheel zooms, and after which the next one that way counts. */
const ptzHoldTime = 500;

/** Lets the wheel zoom what a panel shows. */
export function steerWithWheel(content: PanelContent, panel: HTMLElement, signal?: AbortSignal): void {
  /** Where it zooms at the moment. */
  let current: { readonly direction: string } | undefined;
  const readStep = followWheel();
  const onWheel = async (event: WheelEvent) => {
    if (event.deltaY === 0 || !content.isSteerable) return;
    event.preventDefault();
    const step = readStep(event);
    const direction = step < 0 ? ptzDirections.zoomIn : ptzDirections.zoomOut;
    if (step === 0 || current?.direction === direction) return;
    const zoom = { direction };
    current = zoom;
    const onEnd = () => {
      if (current === zoom) current = undefined;
    };
    const hold = takeHold(content);
    hold?.signal.addEventListener('abort', onEnd);
    await moveContent(content, direction, hold);
    setTimeout(() => (hold ? hold.end() : onEnd()), ptzHoldTime);
  };
  panel.addEventListener('wheel', onWheel, { passive: false, signal });
}
