import { Page } from '../../common/components/page/Page';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { SearchPanelGroup } from '../../panels/SearchPanelGroup';
import SearchStore from '../../stores/SearchStore';
import { SearchToolbar } from './toolbars/SearchToolbar';

const { search } = PanelGroupTypes;

/** Plays what a search has found. */
export function SearchPage() {
  const { metadata, start, end } = useStores([SearchStore], () => ({
    metadata: SearchStore.getMetadata(),
    start: SearchStore.getDisplayStart(),
    end: SearchStore.getDisplayEnd(),
  }));
  return (
    <Page pageName="search" header={<SearchToolbar />} disableSwipe>
      {start && end && (
        <SearchPanelGroup id={search} range={{ start, end }} metadata={metadata ?? undefined} />
      )}
    </Page>
  );
}
