import { PlayerGroup, type ROI } from '@brinmoor/renderer';
import { useStores } from '../libs/useStores';
import type { PercentBox } from '../libs/video/panelPlaces';
import type { Overlay } from '../overlays/OverlayProps';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';
import SettingsStore from '../stores/SettingsStore';
import type { Camera } from '../types/Camera';
import { Panel, type PanelHandler } from './Panel';

type ScrollablePanelProps = {
  /** The panel group. */
  id: string;
  /** The panel's number there. */
  index: number;
  camera?: Camera;
  /** The panel that fills the whole page, while there is one. */
  expandedPanel?: number;
  /** Where the page lies, seen from the row; known while the panel fills it. */
  page?: PercentBox;
  /** In percent of the row. */
  leftPlacement?: number;
  /** In percent of the row. */
  width?: number;
  /** Set while the row only passes by. */
  isPassing: boolean;
  overlays?: readonly Overlay[];
  roi?: ROI;
  onPanelTap?: PanelHandler;
  onTapHold?: PanelHandler;
};

/** A panel in a row of the scroll view. It has a player group of its own, so that it can come and go with the row. */
export function ScrollablePanel({
  id,
  index,
  camera,
  expandedPanel,
  page,
  leftPlacement = 0,
  width = 100,
  isPassing,
  overlays,
  roi,
  onPanelTap,
  onTapHold,
}: ScrollablePanelProps) {
  const { speed, offline, quality, isPtzShown } = useStores(() => ({
    speed: PanelStore.getPlaybackSpeed(id),
    offline: ApplicationStore.isAppOffline(),
    quality: SettingsStore.getImageQuality(),
    isPtzShown: PanelStore.getDisplay(id).ptz,
  }));
  return (
    <PlayerGroup speed={speed}>
      <Panel
        groupId={id}
        slot={index}
        camera={camera}
        roi={roi}
        position={page ?? { top: 0, left: leftPlacement, width, height: 100 }}
        expandedPanel={expandedPanel}
        enablePinchToZoom={expandedPanel === index && !isPtzShown}
        isPassing={isPassing}
        offline={offline}
        overlays={overlays}
        quality={quality}
        onTap={onPanelTap}
        onTapHold={onTapHold}
      />
    </PlayerGroup>
  );
}
