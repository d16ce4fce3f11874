import { late } from '../common/late';
import { AssociationStatus } from './association/AssociationStatus';
import { FullAssociationBar, preloadFocusBar } from './association/FullAssociationBar';
import { CameraOSD } from './CameraOSD';
import { CameraSearchSelection, SearchTick } from './CameraSearchSelection';
import { InactivityTimeout } from './InactivityTimeout';
import { LiveCameraFrameBorder } from './LiveCameraFrameBorder';
import type { Overlay } from './OverlayProps';
import { VideoThrottleOverlay } from './VideoThrottleOverlay';

const CameraPTZ = late(async () => (await import('./ptz/CameraPTZ')).CameraPTZ);

/** Loads what only the panel in focus has, and a choice of panels. */
export function preloadOverlays(): void {
  void SearchTick.preload();
  void CameraPTZ.preload();
  preloadFocusBar();
}

const createOverlays = (isExpanded: boolean): readonly Overlay[] => {
  const outer = [
    <LiveCameraFrameBorder key="live-camera-frame-border" />,
    <InactivityTimeout key="inactivity-timeout" />, // covers what lies beneath the association bar, too
  ];
  const inner = [<CameraOSD key="camera-osd" />, <VideoThrottleOverlay key="video-throttle-overlay" />];
  return isExpanded
    ? [...outer, <FullAssociationBar key="association-bar" />, <CameraPTZ key="camera-ptz" />, ...inner]
    : [
        <CameraSearchSelection key="camera-search-selection" />,
        ...outer,
        <AssociationStatus key="association-bar" />,
        ...inner,
      ];
};

const lists = { grid: createOverlays(false), focus: createOverlays(true) };

/** What lies over a live panel, the outermost first. A list is always the same one, so that no panel is drawn anew. */
export const getOverlays = (isExpanded: boolean): readonly Overlay[] =>
  isExpanded ? lists.focus : lists.grid;
