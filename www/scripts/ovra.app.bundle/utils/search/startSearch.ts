import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions from '../../actions/SearchActions';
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
  /** Set where the recorder alone is searched. */
  withoutCloud?: boolean;
};

/** Searches some recordings, and opens the page that plays them. */
export function startSearch({ items, start, end, gmtOffset, isRecorded, withoutCloud }: WantedSearch): void {
  SearchActions.setOptions({ useServerTime: gmtOffset !== undefined });
  SearchActions.getSearch({
    items: items.map(copyItem), // a search takes children away from its cameras
    start,
    end,
    gmtOffset: gmtOffset ?? 0,
    quality: SettingsStore.getImageQuality(),
    archiveTarget: withoutCloud ? undefined : findArchiveTarget(items),
  });
  if (isRecorded) SearchSelectionActions.recordHistory();
  ApplicationActions.changePage(PageTypes.search);
}

const copyItem = (item: SearchItem): SearchItem =>
  isCamera(item) ? new Camera(item.source, item.children) : item;
