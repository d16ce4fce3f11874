import {
  type Frame,
  type FrameClock,
  PlaybackState,
  Player,
  type PlayerHandle,
  type ROI,
} from '@brinmoor/renderer';
import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import FrameActions from '../actions/FrameActions';
import PanelActions from '../actions/PanelActions';
import { Logger } from '../libs/Logger';
import type { MetadataItem } from '../libs/search/Metadata';
import { isSame, useStores } from '../libs/useStores';
import { OverlayContainer } from '../overlays/OverlayContainer';
import type { Overlay } from '../overlays/OverlayProps';
import { PlayerContext } from '../overlays/PlayerContext';
import APIFetchStore from '../stores/APIFetchStore';
import { explainRefusal } from '../stores/aggregators/liveCameras';
import { getLiveSources, getRecordedSources, getRecordingKey } from '../stores/aggregators/panelSources';
import CameraStore from '../stores/CameraStore';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import type { Camera } from '../types/Camera';
import { darkPanelContent, liveStreamPanelContent } from './placeholders/panelContents';

const logger = Logger.getLogger('PanelContent');

/** Pixels for each layout pixel. Of a recording, each picture is a file, and more are hardly seen. */
const MOST_RECORDED_PIXELS = 2;

type PanelContentProps = {
  camera: Camera;
  groupId: string;
  slot: number;
  /** Whether something else lies over this panel, such as another one of its group. */
  hidden: boolean;
  /** What a search has found of the camera. Nothing is played before that is known. */
  metadataItem?: MetadataItem;
  overlays?: readonly Overlay[];
  /** Of pictures that are coded anew, 1 to 10. */
  quality: number;
  /** The span of a search; none for live video. */
  range?: { start: Date; end: Date };
  roi?: ROI;
};

/** Plays a panel's camera, and tells the stores what it shows. */
export function PanelContent({
  camera,
  groupId,
  slot,
  hidden,
  metadataItem,
  overlays,
  quality,
  range,
  roi,
}: PanelContentProps) {
  const isSearch = range !== undefined;
  const isDark = useStores(() => !isSearch && !CameraStore.hasVideo(camera));
  const refusal = useStores(() => (isSearch ? undefined : explainRefusal(camera)));
  const liveSources = useStores(() => (isSearch ? undefined : getLiveSources(camera, quality)), isSame);
  const recordingKey = useStores(() => (isSearch ? getRecordingKey(camera, quality) : ''));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for all that the candidates are made from.
  const recordedSources = useMemo(
    () => (isSearch && metadataItem ? getRecordedSources(camera, quality, metadataItem) : undefined),
    [recordingKey, isSearch, metadataItem],
  );
  const isWaiting = useStores(() => !isSearch && APIFetchStore.isRefreshing(camera.serverKey));
  const isStill = useStores(() => PanelStore.getPlaybackSpeed(groupId) === 0) || isWaiting;
  // An older web service goes on at the former time until it has begun anew at the one that was dragged to.
  const showsStills = useStores(() => isSearch && (SearchStore.getSpeedSearch() || SearchStore.isSeeking()));
  const player = useRef<PlayerHandle>(null);

  const last = useRef<{ frame?: Frame; time?: Date; state?: PlaybackState }>({});
  const onFrame = (frame: Frame, time: Date, clock: FrameClock) => {
    Object.assign(last.current, { frame, time });
    const tellsClock = !isSearch && clock === 'recorder';
    FrameActions.setFrame({ id: groupId, slot, item: camera, frame, time, tellsClock });
  };
  /** What is no longer seen must neither lend its time to the panel nor be shared from there. */
  const forgetFrame = () => {
    if (!last.current.frame) return;
    last.current.frame = undefined;
    FrameActions.deleteFrame.defer({ id: groupId, slot, item: camera });
  };
  const followDarkness = useEffectEvent(() => isDark && forgetFrame());
  // biome-ignore lint/correctness/useExhaustiveDependencies: the player that has nothing to play tells of no blank screen.
  useEffect(() => void followDarkness(), [isDark]);
  const onPlaybackStateChange = (state: PlaybackState) => {
    logger.debug(`${groupId}[${slot}] playback state changed: ${state}`);
    last.current.state = state;
    PanelActions.setPanelPlaybackState.defer(groupId, slot, state);
  };
  const repeat = useEffectEvent(() => {
    const { frame, time, state } = last.current;
    if (frame && time) FrameActions.setFrame.defer({ id: groupId, slot, item: camera, frame, time });
    if (state) PanelActions.setPanelPlaybackState.defer(groupId, slot, state);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: two panels that change places leave the group for a moment.
  useEffect(() => repeat(), [slot]);
  /** A live picture that stands still must not pass for a moving one. */
  const renderOverlay = (state: PlaybackState) => {
    if (isDark) return darkPanelContent();
    if (refusal && state === PlaybackState.sourcesExhausted) return darkPanelContent(refusal);
    const shown = isStill && !isSearch && state === PlaybackState.ok ? PlaybackState.awaiting : state;
    return shown !== PlaybackState.ok && liveStreamPanelContent(shown, isSearch ? camera : undefined);
  };

  const leave = useEffectEvent(() => {
    // A camera that has left its panel, or moved on, has taken all of this along.
    if (PanelStore.getCameraForSlot(groupId, slot)?.camera.key !== camera.key) return;
    FrameActions.deleteFrame.defer({ id: groupId, slot, item: camera });
    PanelActions.setPanelPlaybackState.defer(groupId, slot, PlaybackState.noVideo);
  });
  useEffect(() => () => leave(), []);

  return (
    <>
      <Player
        ref={player}
        isCovered={hidden}
        showsStills={showsStills || isWaiting}
        resolutionMultiplier={isSearch ? Math.min(devicePixelRatio, MOST_RECORDED_PIXELS) : devicePixelRatio}
        roi={roi}
        onFrame={onFrame}
        onBlank={isSearch ? forgetFrame : undefined}
        onPlaybackStateChange={onPlaybackStateChange}
        renderPlaybackStateOverlay={renderOverlay}
      >
        {isDark ? undefined : (liveSources ?? recordedSources)}
      </Player>
      {!hidden && (
        <PlayerContext value={player}>
          <OverlayContainer id={groupId} camera={camera} slot={slot} overlays={overlays} />
        </PlayerContext>
      )}
    </>
  );
}
