import { Moment } from '@brinmoor/recordings';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { PageTypes } from '../../libs/PageTypes';
import { findArchiveTarget } from '../../stores/aggregators/findArchiveTarget';
import CameraStore from '../../stores/CameraStore';
import SettingsStore from '../../stores/SettingsStore';
import type { ArchiveTarget } from '../../types/ArchiveTarget';
import { Camera, toCamera } from '../../types/Camera';
import { isCamera, isCloudCopy, type SearchItem } from '../../types/SearchItem';
import { permits } from '../permits';

export type WantedSearch = {
  /** Of one recorder. */
  items: readonly SearchItem[];
  start: Date;
  end: Date;
  /** Whether the selection is to be found among the previous searches. */
  isRecorded?: boolean;
} & Pick<SearchRequest, 'clock' | 'playFrom' | 'prefersRecorder' | 'reach'>;

/** Searches some recordings, and opens the page that plays them. */
export function startSearch({ isRecorded, ...wanted }: WantedSearch): void {
  if (!permits('search', wanted.items)) return;
  const archiveTarget = findArchiveTarget(wanted.items);
  SearchActions.getSearch({
    ...wanted,
    items: wanted.items.map((item) => (isCamera(item) ? withCopyOn(archiveTarget, item) : item)),
    quality: SettingsStore.getImageQuality(),
    archiveTarget,
  });
  if (isRecorded) SearchSelectionActions.recordHistory(new Moment(wanted.start, wanted.clock));
  ApplicationActions.changePage(PageTypes.search);
}

/**
 * Panels and events know cameras without their copies in the cloud. A search has those of the cloud that it asks, since it would take
 * any other for one without recordings.
 */
function withCopyOn(target: ArchiveTarget | undefined, camera: Camera): Camera {
  const copies = CameraStore.getCopies(camera).filter(({ targetId }) => targetId === target?.id);
  return isCloudCopy(camera)
    ? new Camera(copies[0] ?? camera.source)
    : new Camera(camera.source, copies.map(toCamera));
}
