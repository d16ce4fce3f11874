import { PlayerGroup } from '@brinmoor/renderer';
import type { ReactNode } from 'react';
import type * as KZWEB2 from '../../api-v2';
import { late } from '../common/late';
import type { Metadata } from '../libs/search/Metadata';
import { useStores } from '../libs/useStores';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { isRoiActive } from '../libs/video/PanelGroupUtils';
import { getPanelKeys, getPanelPlaces, WHOLE_BOX } from '../libs/video/panelPlaces';
import { OverlayContainer } from '../overlays/OverlayContainer';
import type { Overlay } from '../overlays/OverlayProps';
import ApplicationStore from '../stores/ApplicationStore';
import { isLegacySearch } from '../stores/aggregators/isLegacySearch';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import SettingsStore from '../stores/SettingsStore';
import { recorderCameraOf } from '../types/Camera';
import type { LiveCamera } from '../types/LiveCamera';
import { Panel, type PanelHandler } from './Panel';
import styles from './PanelGroup.module.css';
import { usePlayerGroupRef } from './usePlayerGroupRef';

export type PanelGroupProps = {
  /** One of `PanelGroupTypes`. */
  id: string;
  layout: KZWEB2.Layout;
  /** By slot. */
  panels: Readonly<Record<number, LiveCamera>>;
  expandedPanel?: number;
  /** Whether panels can change places by dragging; those of the live page only while they are being arranged. */
  enableDragDrop?: boolean;
  enablePinchToZoom?: boolean;
  /** Over each panel. */
  overlays?: readonly Overlay[];
  /** What a search has found. */
  metadata?: Metadata;
  /** The span of a search; none for live video. */
  range?: { start: Date; end: Date };
  onPanelTap?: PanelHandler;
  onTapHold?: PanelHandler;
  onTimeUpdate?: (time: Date) => void;
  /** Over the whole group. */
  groupOverlays?: readonly Overlay[];
};

/** The panels of a group, in its layout, played in step. */
export function PanelGroup({
  id,
  layout,
  panels,
  expandedPanel,
  enableDragDrop = false,
  enablePinchToZoom = PanelStore.shouldEnablePinchToZoom(id),
  overlays,
  metadata,
  range,
  onPanelTap,
  onTapHold,
  onTimeUpdate,
  groupOverlays,
}: PanelGroupProps) {
  const { isArranged, speed, offline, quality, isPtzShown, isRetrieving, legacyHost, searchId, searchStart } =
    useStores(() => ({
      isArranged: id !== PanelGroupTypes.live || PanelStore.enableDnD(),
      speed: PanelStore.getPlaybackSpeed(id),
      offline: ApplicationStore.isAppOffline(),
      quality: SettingsStore.getImageQuality(),
      isPtzShown: PanelStore.getDisplay(id).ptz,
      // What a search needs concerns its own group alone, also when the search outlives its page.
      ...(id === PanelGroupTypes.search ? getSearchSettings() : {}),
    }));
  const ref = usePlayerGroupRef(id);

  const shown = layout.slots.map((_, slot) => panels[slot]);
  const keys = getPanelKeys(shown.map((item) => item?.camera));
  const places = getPanelPlaces(layout);
  const canZoomSingle = layout.length === 1 && id !== PanelGroupTypes.live;
  const content: ReactNode = shown.map((item, slot) => {
    const isExpanded = slot === expandedPanel;
    return (
      <Panel
        key={keys[slot]}
        groupId={id}
        slot={slot}
        camera={item?.camera}
        roi={item?.roi}
        position={(isExpanded ? undefined : places[slot]) ?? WHOLE_BOX}
        expandedPanel={expandedPanel}
        enablePinchToZoom={enablePinchToZoom && !isPtzShown && (isExpanded || canZoomSingle)}
        metadataItem={item && metadata?.findItem(item.camera)}
        offline={offline}
        overlays={overlays}
        quality={quality}
        range={range}
        onTap={onPanelTap}
        onTapHold={onTapHold}
      />
    );
  });

  // A finger on the only panel moves its picture once that is zoomed.
  const isMovable = expandedPanel === undefined && (layout.length > 1 || !isRoiActive(panels[0]?.roi));
  const canDrag = enableDragDrop && isArranged && isMovable;

  const playback = { ...range, isRetrieving, speed, onTimeUpdate };
  return (
    <div className={styles.group} data-draggable={canDrag || undefined}>
      {legacyHost === undefined ? (
        <PlayerGroup ref={ref} {...playback}>
          {content}
        </PlayerGroup>
      ) : (
        range &&
        searchId && (
          <LegacyRecording
            ref={ref}
            {...playback}
            start={searchStart ?? range.start}
            end={range.end}
            host={legacyHost}
            searchId={searchId}
            content={content}
          />
        )
      )}
      {canDrag && (
        <PanelDragLayer
          panels={places.map((position, slot) => ({
            key: keys[slot] ?? '',
            item: { ...panels[slot], id, slot },
            position,
          }))}
          onDropNowhere={({ slot, camera }) => onTapHold?.(id, slot, camera)}
        />
      )}
      {groupOverlays && <OverlayContainer id={id} overlays={groupOverlays} />}
    </div>
  );
}

const LegacyRecording = late(async () => (await import('./LegacyRecording')).LegacyRecording);

/** The drag kit comes with the first panels that can be dragged. */
const PanelDragLayer = late(async () => (await import('./dragdrop/PanelDragLayer')).PanelDragLayer);
export const preloadDragLayer = (): void => void PanelDragLayer.preload();

type SearchSettings = {
  speed?: number;
  isRetrieving?: boolean;
  legacyHost?: string;
  searchId?: string;
  searchStart?: Date;
};

/** Older web services play a search by themselves. All that is searched lies on one recorder, so the first camera tells. */
function getSearchSettings(): SearchSettings {
  const cameras = PanelStore.getCamerasArray(PanelGroupTypes.search);
  const first = cameras.find((camera) => recorderCameraOf(camera));
  const source = first && recorderCameraOf(first);
  return {
    ...((SearchStore.getSpeedSearch() || SearchStore.isSeeking()) && { speed: 0 }),
    isRetrieving: SearchStore.isRetrieving(),
    legacyHost: first && isLegacySearch(first) ? source?.server.service.url() : undefined,
    searchId: SearchStore.getNvrSearchId() ?? undefined,
    searchStart: SearchStore.getSearch()?.start,
  };
}
