import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { PageTypes } from '../../libs/PageTypes';
import { findArchiveTarget } from '../../stores/aggregators/findArchiveTarget';
import SettingsStore from '../../stores/SettingsStore';
import { Camera } from '../../types/Camera';
import { isCamera, type SearchItem } from '../../types/SearchItem';

export type WantedSearch = {
  /** Of one recorder. */
  items: readonly SearchItem[];
  start: Date;
  end: Date;
  /** The recorder's offset in hours, where its time counts and not that of this device. */
  gmtOffset?: number;
  /** Whether the selection is to be found among the previous searches. */
  isRecorded?: boolean;
} & Pick<SearchRequest, 'prefersRecorder' | 'reach'>;

/** Searches some recordings, and opens the page that plays them. */
export function startSearch({ items, gmtOffset, isRecorded, ...wanted }: WantedSearch): void {
  SearchActions.setOptions({ useServerTime: gmtOffset !== undefined });
  SearchActions.getSearch({
    ...wanted,
    items: items.map(copyItem), // a search takes children away from its cameras
    gmtOffset: gmtOffset ?? 0,
    quality: SettingsStore.getImageQuality(),
    archiveTarget: findArchiveTarget(items),
  });
  if (isRecorded) SearchSelectionActions.recordHistory();
  ApplicationActions.changePage(PageTypes.search);
}

const copyItem = (item: SearchItem): SearchItem =>
  isCamera(item) ? new Camera(item.source, item.children) : item;
