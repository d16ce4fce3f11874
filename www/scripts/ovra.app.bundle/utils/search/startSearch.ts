import { Moment } from '@brinmoor/recordings';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { PageTypes } from '../../libs/PageTypes';
import { findArchiveTarget } from '../../stores/aggregators/findArchiveTarget';
import CameraStore from '../../stores/CameraStore';
import SettingsStore from '../../stores/SettingsStore';
import { Camera, getListedKey } from '../../types/Camera';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { permits } from '../permits';

export type WantedSearch = {
  /** Of one recorder. */
  items: readonly SearchItem[];
  start: Date;
  end: Date;
  /** Whether the selection is to be found among the previous searches. */
  isRecorded?: boolean;
} & Pick<SearchRequest, 'clock' | 'prefersRecorder' | 'reach'>;

/** Searches some recordings, and opens the page that plays them. */
export function startSearch({ isRecorded, ...wanted }: WantedSearch): void {
  if (!permits('search', wanted.items)) return;
  const items = wanted.items.map(copyItem);
  SearchActions.getSearch({
    ...wanted,
    items,
    quality: SettingsStore.getImageQuality(),
    archiveTarget: findArchiveTarget(items),
  });
  if (isRecorded) SearchSelectionActions.recordHistory(new Moment(wanted.start, wanted.clock));
  ApplicationActions.changePage(PageTypes.search);
}

/** Panels and events know cameras without their copies in the cloud. A search takes further children away. */
const copyItem = (item: SearchItem): SearchItem =>
  isCamera(item)
    ? new Camera(item.source, (CameraStore.getCameraByKey(getListedKey(item)) ?? item).children)
    : item;
