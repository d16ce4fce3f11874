/*
 * Takes the result of the current search from SearchStore and hands it to the list, under a tool
 * bar. The dialog is part of the page at all times and decides by its own store whether it is
 * open.
 */
import { Page } from '../../common/components/page/Page';
import { useStores } from '../../libs/useStores';
import SearchStore from '../../stores/SearchStore';
import { ListSearchFilterDialog } from './ListSearchFilterDialog';
import { ListSearchMetadataList } from './ListSearchMetadataList';
import { ListSearchToolbar } from './ListSearchToolbar';

/** Lists what a search has found: the timeline in words. */
export function ListSearchPage() {
  const metadata = useStores(SearchStore.getMetadata);
  return (
    <Page pageName="list-search" header={<ListSearchToolbar />}>
      <ListSearchMetadataList id="list-search" metadata={metadata} />
      <ListSearchFilterDialog />
    </Page>
  );
}
