import { Icons } from '../../common/icons/Icons';
import { useStores } from '../../libs/useStores';
import SearchStore from '../../stores/SearchStore';
import { PanelTextIcon } from './PanelIcons';

/** Says that nothing was recorded, but only of a time at which the search has looked. */
export function NothingFound() {
  const isSearched = useStores(SearchStore.isShownTimeSearched);
  return isSearched ? (
    <PanelTextIcon icon={Icons.videoNone} iconText={KZ._('No Video Available')} />
  ) : (
    <PanelTextIcon icon={Icons.search} iconText={KZ._('Time not searched')} />
  );
}
