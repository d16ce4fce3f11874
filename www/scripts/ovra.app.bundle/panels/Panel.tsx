/*
 * Draws one panel of a group, with either its video or a placeholder that tells why there is none.
 * Props and store state are first reduced to canPlay, whether the camera can be shown at all, and
 * then to isPlayed, whether it is shown now, which picks between the two. Gestures surround both,
 * so a panel without video can still be tapped. Taps and zooming leave through the caller's
 * handlers and PanelActions.
 */
import type { ROI } from '@brinmoor/renderer';
import { memo, type ReactNode } from 'react';
import PanelActions from '../actions/PanelActions';
import { PageTypes } from '../libs/PageTypes';
import { RequestStatusTypes } from '../libs/RequestStatusTypes';
import type { MetadataItem } from '../libs/search/Metadata';
import { isSame, useStores } from '../libs/useStores';
import { useTexts } from '../libs/useTexts';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { type PercentBox, toStyle } from '../libs/video/panelPlaces';
import type { Overlay } from '../overlays/OverlayProps';
import ApplicationStore from '../stores/ApplicationStore';
import { getAwaitedCamera } from '../stores/aggregators/liveCameras';
import { may, REFUSALS } from '../stores/aggregators/may';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import { type Camera, recorderCameraOf } from '../types/Camera';
import styles from './Panel.module.css';
import { PanelContent } from './PanelContent';
import { PanelGestures } from './PanelGestures';
import {
  disabledPanelContent,
  expectedPanelContent,
  liveSourcePanelContent,
  missingPanelContent,
  searchSourcePanelContent,
  unusedPanelContent,
} from './placeholders/panelContents';
import { toChosenRoi } from './toChosenRoi';
import { useCameraStatus } from './useCameraStatus';
import { useSteadyZoom } from './useZoom';

/** Called with the panel's group, its number there, and what it shows. */
export type PanelHandler = (groupId: string, slot: number, camera?: Camera) => void;

type PanelProps = {
  groupId: string;
  slot: number;
  camera?: Camera;
  enablePinchToZoom: boolean;
  /** The panel that fills the whole group, while there is one. */
  expandedPanel?: number;
  metadataItem?: MetadataItem;
  /** Set while the panel only passes by: it names its camera, and opens no stream. */
  isPassing?: boolean;
  /** Whether the device has no network. */
  offline: boolean;
  overlays?: readonly Overlay[];
  /** In percent of the group. */
  position: PercentBox;
  quality: number;
  /** The span of a search; none for live video. */
  range?: { start: Date; end: Date };
  roi?: ROI;
  onTap?: PanelHandler;
  onTapHold?: PanelHandler;
};

const NOTHING_TO_PLAY: readonly number[] = [
  RequestStatusTypes.pending,
  RequestStatusTypes.failed,
  RequestStatusTypes.timedOut,
];

/** One video panel of a group. */
export const Panel = memo(function Panel({ groupId, slot, camera, position, ...panel }: PanelProps) {
  useTexts();
  const { expandedPanel, range, isPassing = false, offline, onTap, onTapHold } = panel;
  const isExpanded = expandedPanel === slot;
  const isLive = groupId === PanelGroupTypes.live;
  // Some values are asked for only where they matter: awaited for an empty live panel, isMissing
  // for groups other than the live one. A search and an empty panel count as allowed, so the
  // refusal is shown just for a camera whose live video may not be watched.
  const { request, isScrollView, awaited, isMissing, isAllowed, isPageCovered } = useStores(() => ({
    request: SearchStore.getSearchRequestState(),
    isScrollView: isLive && PanelStore.isScrollView(),
    awaited: isLive && !camera ? getAwaitedCamera(slot) : undefined,
    isMissing: !isLive && PanelStore.isCameraAwaited(groupId, slot),
    isAllowed: range !== undefined || !camera || may('watch', camera),
    isPageCovered: isLive && ApplicationStore.getCurrentPageInfo().pageId === PageTypes.layouts,
  }));
  // The request state is read without regard to the panel, so it counts only where a range is
  // given; otherwise a failed search would blank live video too.
  const hasNothing = range !== undefined && NOTHING_TO_PLAY.includes(request);

  // What was recorded stays, though the device has no network.
  const canPlay =
    camera !== undefined &&
    isAllowed &&
    !recorderCameraOf(camera)?.disabled &&
    (range !== undefined || !offline);
  const isPlayed = canPlay && !hasNothing && !isPassing;
  // React needs the hook to be called on every render, so an empty list, not a condition around
  // the call, stands for having no camera to ask about.
  useCameraStatus(camera && !range && !isPassing ? [camera] : []);

  // Several of these can hold at once, so their order decides. A search is dealt with before the
  // reasons that concern live video. A passing panel names its camera only if that could play;
  // with a disabled camera or no network it falls through to the live placeholder.
  const getPlaceholder = (): ReactNode => {
    if (isMissing) return disabledPanelContent();
    if (groupId === PanelGroupTypes.videoPush && !camera) return unusedPanelContent();
    if (range) return searchSourcePanelContent(camera, request);
    if (!isAllowed) return missingPanelContent(KZ._(REFUSALS.watch));
    if (isPassing && canPlay) return expectedPanelContent(camera?.name);
    if (awaited?.state === 'missing') return missingPanelContent(awaited.reason);
    return awaited ? expectedPanelContent() : liveSourcePanelContent(camera, isScrollView);
  };
  // The focus depends on isExpanded as it was at this render, so a tap whose handler enlarges the
  // panel still moves the focus to its camera.
  const tap = () => {
    onTap?.(groupId, slot, camera);
    if (!isExpanded && camera) PanelActions.setFocusCamera({ groupId, camera, slot });
  };
  // Stores the region twice, as the gesture gave it and as toChosenRoi derives it with the help of
  // the panel's shape.
  const enlarge = (roi: ROI, panelShape: number) => {
    const chosenRoi = toChosenRoi(groupId, slot, roi, panelShape);
    PanelActions.setPanelRoi({ id: groupId, slot, roi, chosenRoi });
  };
  // In the scroll view a hold is still taken from the gestures, but goes no further.
  const hold = () => {
    if (!isScrollView) onTapHold?.(groupId, slot, camera);
  };

  // Compared with undefined because panel 0 can be the expanded one. With expandedPanel 0, panel 0
  // stays usable and panels 1 and up are covered: they remain mounted, but are hidden and inert.
  const isCovered = expandedPanel !== undefined && !isExpanded;
  const ref = useSteadyZoom(groupId, slot, panel.roi);
  return (
    <div
      ref={ref}
      className={styles.panel}
      style={toStyle(position)}
      data-expanded={isExpanded || undefined}
      data-tall={position.height === 100 || undefined}
      inert={isCovered}
    >
      <PanelGestures
        groupId={groupId}
        slot={slot}
        camera={camera}
        roi={panel.roi}
        enablePinchToZoom={panel.enablePinchToZoom && isPlayed}
        onTap={tap}
        onTapHold={onTapHold && hold}
        onRoiChange={enlarge}
      >
        {isPlayed ? (
          <PanelContent
            camera={camera}
            groupId={groupId}
            slot={slot}
            hidden={isCovered || isPageCovered}
            metadataItem={panel.metadataItem}
            overlays={panel.overlays}
            quality={panel.quality}
            range={range}
            roi={panel.roi}
          />
        ) : (
          getPlaceholder()
        )}
      </PanelGestures>
    </div>
  );
}, isSame);
