import { CameraOSD } from './CameraOSD';
import type { Overlay } from './OverlayProps';
import { PanelGroupFrameBorder } from './PanelGroupFrameBorder';
import { CameraPTZ } from './ptz/CameraPTZ';
import { SearchCameraFrameBorder } from './SearchCameraFrameBorder';
import { SpeedSearch } from './speedSearch/SpeedSearch';
import { VideoThrottleOverlay } from './VideoThrottleOverlay';

const grid: readonly Overlay[] = [
  <SpeedSearch key="speed-search" />,
  <SearchCameraFrameBorder key="search-camera-frame-border" />,
  <CameraOSD key="camera-osd" />,
  <VideoThrottleOverlay key="video-throttle-overlay" />,
];
const focus: readonly Overlay[] = [<CameraPTZ key="camera-ptz" />, ...grid];

/** What lies over a panel of a search, the outermost first. A list is always the same one, as that of a live panel. */
export const getSearchOverlays = (isExpanded: boolean): readonly Overlay[] => (isExpanded ? focus : grid);

/** The same for the whole group. */
export const searchGroupOverlays: readonly Overlay[] = [
  <PanelGroupFrameBorder key="panel-group-frame-border" />,
];
