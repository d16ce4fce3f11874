import type { ROI } from '@brinmoor/renderer';
import type { ReactNode } from 'react';
import { HammerTapWrapper } from '../common/gestures/HammerTapWrapper';
import { useStores } from '../libs/useStores';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import PanelStore from '../stores/PanelStore';
import type { Camera } from '../types/Camera';
import { PanelButton } from './PanelButton';

type PanelGesturesProps = {
  groupId: string;
  slot: number;
  camera?: Camera;
  roi?: ROI;
  /** Whether pinching, panning and the wheel enlarge a part of the picture. */
  enablePinchToZoom: boolean;
  onTap: () => void;
  onTapHold: () => void;
  onRoiChange: (roi: ROI) => void;
  /** The video, or what stands in for it. */
  children: ReactNode;
};

/** Decides what a finger, the mouse or a key does to a panel. */
export function PanelGestures({ groupId, slot, camera, onTap, onTapHold, children }: PanelGesturesProps) {
  const isTurning = useStores(
    [PanelStore],
    () => groupId === PanelGroupTypes.live && PanelStore.isTraversing(),
  );
  return (
    <>
      {children}
      <HammerTapWrapper onTap={isTurning ? undefined : onTap} onTapHold={isTurning ? undefined : onTapHold}>
        <PanelButton groupId={groupId} slot={slot} camera={camera} />
      </HammerTapWrapper>
    </>
  );
}
