import { Icons } from '../common/icons/Icons';
import { openSetUpPage } from '../utils/search/openSetUpPage';
import { takeOverSearch } from '../utils/search/takeOverSearch';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Leads to the page where the next search is set up from the present one, which goes on until another begins. */
export function NewSearchButton({ onTap, ...others }: OwnedItemProps) {
  const open = () => {
    takeOverSearch();
    openSetUpPage();
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.cameraSettings} title={KZ._('New Search')} onTap={open} />;
}
