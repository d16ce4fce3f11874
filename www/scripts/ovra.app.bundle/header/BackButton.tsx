/*
 * Finds the page to go back to when it is tapped, not when it is drawn, so the button needs no
 * subscription to the history.
 */
import ApplicationActions from '../actions/ApplicationActions';
import { Icons } from '../common/icons/Icons';
import { skipPassedPage } from '../libs/skipPassedPage';
import ApplicationStore from '../stores/ApplicationStore';
import { findStartPage } from '../stores/aggregators/findStartPage';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Leads to the page before. */
export function BackButton({ onTap, ...others }: OwnedItemProps) {
  // Without a previous page the start page takes its place. Either one then goes through
  // `skipPassedPage`, which may put another page in its stead.
  const goBack = () => {
    const previous = ApplicationStore.getPreviousPage() ?? findStartPage();
    ApplicationActions.changePage(skipPassedPage(previous));
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.back} title={KZ._('Back')} onTap={goBack} />;
}
