import type { ROI } from '@brinmoor/renderer';
import { useCallback, useEffectEvent } from 'react';
import { isRoiActive } from '../libs/video/PanelGroupUtils';

/* All that the first picture can do without comes by `import()`. */

let zoom: typeof import('./zoom') | undefined;

/** Loads the rest before a panel gets into focus. */
export async function preloadZoom(): Promise<void> {
  try {
    zoom ??= await import('./zoom');
  } catch {} // there is no network; the next panel tries again
}

/** Starts something at once, or when the rest has come. The returned function ends it. */
function startZoom(start: (loaded: NonNullable<typeof zoom>) => () => void): () => void {
  if (zoom) return start(zoom);
  const ending = new AbortController();
  const { signal } = ending;
  void preloadZoom().then(() => {
    if (zoom && !signal.aborted) signal.addEventListener('abort', start(zoom));
  });
  return () => ending.abort();
}

type PinchToZoom = {
  isEnabled: boolean;
  roi?: ROI;
  /** Called with the panel's width divided by its height. */
  onRoiChange: (roi: ROI, panelShape: number) => void;
};

/** For the element that takes the touches of a panel: gives its `ref`, by which the picture is zoomed and moved. */
export function usePinchToZoom({ isEnabled, roi, onRoiChange }: PinchToZoom) {
  const getRoi = useEffectEvent(() => roi);
  const onChange = useEffectEvent(onRoiChange);
  return useCallback(
    (element: HTMLElement | null) =>
      element && isEnabled
        ? startZoom(({ watchZoom }) => watchZoom(element, { getRoi, onChange }))
        : undefined,
    [isEnabled],
  );
}

/** For a panel: gives its `ref`, by which it goes on showing what is enlarged when its shape changes. */
export function useSteadyZoom(id: string, slot: number, roi?: ROI) {
  const isZoomed = isRoiActive(roi);
  return useCallback(
    (panel: HTMLElement | null) =>
      panel && isZoomed ? startZoom(({ keepZoom }) => keepZoom(panel, id, slot)) : undefined,
    [isZoomed, id, slot],
  );
}
