import type { ROI } from '@brinmoor/renderer';
import { useCallback, useEffectEvent } from 'react';
import { watchZoom } from './watchZoom';

type PinchToZoom = { isEnabled: boolean; roi?: ROI; onRoiChange: (roi: ROI) => void };

/** For the element that takes the touches of a panel: gives its `ref`, by which the picture is zoomed and moved. */
export function usePinchToZoom({ isEnabled, roi, onRoiChange }: PinchToZoom) {
  const getRoi = useEffectEvent(() => roi);
  const onChange = useEffectEvent(onRoiChange);
  return useCallback(
    (element: HTMLElement | null) =>
      element && isEnabled ? watchZoom(element, { getRoi, onChange }) : undefined,
    [isEnabled],
  );
}
