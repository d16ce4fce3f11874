import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';

/** Takes back what the user has changed since the page was opened for a search. */
export function ResetButton({ onTap, ...others }: OwnedItemProps) {
  const reset = () => {
    SearchSelectionActions.applyInitialSearch();
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.restore} title={KZ._('Reset')} onTap={reset} />;
}
