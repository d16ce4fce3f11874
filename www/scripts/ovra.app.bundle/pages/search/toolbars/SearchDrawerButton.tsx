/*
 * Holds one tool bar item whose pressed look and next action both come from the display flag in
 * the search store, so it keeps no state of its own.
 */
import SearchActions from '../../../actions/SearchActions';
import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';
import { useStores } from '../../../libs/useStores';
import SearchStore from '../../../stores/SearchStore';

/** Shows and hides the timeline with the playback buttons. */
export function SearchDrawerButton({ onTap, ...others }: OwnedItemProps) {
  // Missing metadata and metadata without items count the same: `!undefined` and `!0` both disable
  // the button.
  const { isEmpty, isShown } = useStores(() => ({
    isEmpty: !SearchStore.getMetadata()?.items.length,
    isShown: SearchStore.getMetadataDisplay(),
  }));
  const toggle = () => {
    SearchActions.setMetadataDisplay(!isShown);
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.metadata}
      title={KZ._('Toggle Metadata')}
      active={isShown}
      disabled={isEmpty}
      onTap={toggle}
    />
  );
}
