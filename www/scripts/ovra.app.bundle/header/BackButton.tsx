import ApplicationActions from '../actions/ApplicationActions';
import { Icons } from '../common/icons/Icons';
import { type PageType, PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Pages that only lead to a web service: once it is there, nobody wants to go back to them. */
const PASSED_PAGES: readonly PageType[] = [PageTypes.serverStartPage, PageTypes.serverAdd];

/** Leads to the page before. */
export function BackButton({ onTap, ...others }: OwnedItemProps) {
  const goBack = () => {
    const previous = ApplicationStore.getPreviousPage() ?? PageTypes.live;
    ApplicationActions.changePage(PASSED_PAGES.includes(previous) ? PageTypes.configuration : previous);
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.back} title={KZ._('Back')} onTap={goBack} />;
}
