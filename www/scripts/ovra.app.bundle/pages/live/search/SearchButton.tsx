/*
 * Offers a search of the live page and loads the code for it only on a tap. The button is disabled
 * while there is neither a panel nor sound that may be searched.
 */
import ApplicationActions from '../../../actions/ApplicationActions';
import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';
import { useStores } from '../../../libs/useStores';
import { getLiveContent } from './liveContent';

/** Searches what the live page shows. */
export function SearchButton({ onTap, ...others }: OwnedItemProps) {
  const isEmpty = useStores(() => {
    const { panels, audio } = getLiveContent();
    return panels.length === 0 && !audio;
  });
  const search = () => {
    // Called without waiting for the import, so the owner hears of the tap even if loading fails.
    onTap?.();
    import('./searchFromLive').then(({ searchLive }) => searchLive(), tellOffline); // it comes after the first picture
  };
  return (
    <ToolbarItem {...others} icon={Icons.search} title={KZ._('Search')} disabled={isEmpty} onTap={search} />
  );
}

const tellOffline = () =>
  ApplicationActions.setSnackbar({ message: KZ._('No network connection available.') });
