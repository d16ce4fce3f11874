import ApplicationActions from '../actions/ApplicationActions';
import { Icons } from '../common/icons/Icons';
import { PageTypes } from '../libs/PageTypes';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Leads to the page where a search is set up. The present one goes on until another begins. */
export function NewSearchButton({ onTap, ...others }: OwnedItemProps) {
  const open = () => {
    ApplicationActions.changePage(PageTypes.searchSelection);
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.cameraSettings} title={KZ._('New Search')} onTap={open} />;
}
