import type { SearchRequest } from '../../actions/SearchActions';
import SearchStore from '../../stores/SearchStore';
import SettingsStore from '../../stores/SettingsStore';

type Further = Pick<SearchRequest, 'start' | 'end'> & Partial<SearchRequest>;

/** What to ask for when another span is to be searched for the same cameras, by the same clock. */
export const getFurtherRequest = (further: Further): SearchRequest => ({
  items: SearchStore.getItems(),
  clock: SearchStore.getClock(),
  quality: SettingsStore.getImageQuality(),
  archiveTarget: SearchStore.getArchiveTarget() ?? undefined,
  ...further,
});
