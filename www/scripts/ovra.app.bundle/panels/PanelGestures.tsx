import type { ROI } from '@brinmoor/renderer';
import type { ReactNode } from 'react';
import { HammerTapWrapper } from '../common/gestures/HammerTapWrapper';
import { useLongPress } from '../common/gestures/useLongPress';
import { useStores } from '../libs/useStores';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { isRoiActive } from '../libs/video/PanelGroupUtils';
import PanelStore from '../stores/PanelStore';
import type { Camera } from '../types/Camera';
import { PanelButton } from './PanelButton';
import { usePinchToZoom } from './useZoom';

type PanelGesturesProps = {
  groupId: string;
  slot: number;
  camera?: Camera;
  roi?: ROI;
  /** Whether pinching, panning and the wheel enlarge a part of the picture. */
  enablePinchToZoom: boolean;
  onTap: () => void;
  /** Without it, a long press is a tap, or begins a drag. */
  onTapHold?: () => void;
  onRoiChange: (roi: ROI, panelShape: number) => void;
  /** The video, or what stands in for it. */
  children: ReactNode;
};

/** Decides what a finger, the mouse or a key does to a panel. */
export function PanelGestures({
  groupId,
  slot,
  camera,
  roi,
  enablePinchToZoom,
  onTap,
  onTapHold,
  onRoiChange,
  children,
}: PanelGesturesProps) {
  const isTurning = useStores(() => groupId === PanelGroupTypes.live && PanelStore.isTraversing());
  const gestures = useLongPress(onTapHold, onTap, !isTurning);
  const ref = usePinchToZoom({ isEnabled: enablePinchToZoom, roi, onRoiChange });
  const zoom = isRoiActive(roi) ? 'active' : 'possible';
  return (
    <>
      {children}
      <HammerTapWrapper {...gestures}>
        <PanelButton
          ref={ref}
          groupId={groupId}
          slot={slot}
          camera={camera}
          zoom={enablePinchToZoom ? zoom : undefined}
        />
      </HammerTapWrapper>
    </>
  );
}
