/*
 * A tool bar item that takes the app to the page of layouts, and then tells its owner about the
 * tap, if the owner wants to know.
 */
import ApplicationActions from '../../../actions/ApplicationActions';
import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';
import { PageTypes } from '../../../libs/PageTypes';

/** Leads to the layouts for the live page. */
export function LayoutButton({ onTap, ...others }: OwnedItemProps) {
  const choose = () => {
    ApplicationActions.changePage(PageTypes.layouts);
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.layouts} title={KZ._('Change Layout')} onTap={choose} />;
}
