import { useStores } from '../libs/useStores';
import { AssociationStatus } from '../overlays/association/AssociationStatus';
import { CameraOSD } from '../overlays/CameraOSD';
import { LiveCameraFrameBorder } from '../overlays/LiveCameraFrameBorder';
import { PanelGroupFrameBorder } from '../overlays/PanelGroupFrameBorder';
import { VideoThrottleOverlay } from '../overlays/VideoThrottleOverlay';
import PanelStore from '../stores/PanelStore';
import { PanelGroup } from './PanelGroup';
import { useGroupLayout } from './useGroupLayout';

const PANEL_OVERLAYS = [
  <LiveCameraFrameBorder key="live-camera-frame-border" />,
  <AssociationStatus key="association-bar" />,
  <CameraOSD key="camera-osd" />,
  <VideoThrottleOverlay key="video-throttle-overlay" />,
];
const GROUP_OVERLAYS = [<PanelGroupFrameBorder key="panel-group-frame-border" />];

type DetailsPagePanelGroupProps = {
  groupId: string;
  /** The part of the page that it fills, where it may have several panels. */
  area?: { width: number; height: number };
};

/** The live video on a page about a camera, or about a device with cameras around it. It can't be moved or enlarged. */
export function DetailsPagePanelGroup({ groupId, area }: DetailsPagePanelGroupProps) {
  const panels = useStores(() => PanelStore.getCamerasObject(groupId));
  return (
    <PanelGroup
      id={groupId}
      layout={useGroupLayout(groupId, area)}
      panels={panels}
      enablePinchToZoom={false}
      overlays={PANEL_OVERLAYS}
      groupOverlays={GROUP_OVERLAYS}
    />
  );
}
