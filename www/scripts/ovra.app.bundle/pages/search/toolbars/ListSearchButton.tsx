/*
 * Holds one tool bar item that stays disabled until the store reports the search as ready; a tap
 * then stops playback, changes the page and tells the owner.
 */
import ApplicationActions from '../../../actions/ApplicationActions';
import PanelActions from '../../../actions/PanelActions';
import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';
import { PageTypes } from '../../../libs/PageTypes';
import { useStores } from '../../../libs/useStores';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import SearchStore from '../../../stores/SearchStore';

/** Pauses the search, and lists its events. */
export function ListSearchButton({ onTap, ...others }: OwnedItemProps) {
  const isReady = useStores(SearchStore.isReady);
  const open = () => {
    PanelActions.setPlaybackSpeed(PanelGroupTypes.search, 0);
    ApplicationActions.changePage(PageTypes.listSearch);
    // The owner's handler is taken out of the props because `onTap={open}` would override it; here
    // it runs last.
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.listSearch}
      title={KZ._('List Search')}
      disabled={!isReady}
      onTap={open}
    />
  );
}
