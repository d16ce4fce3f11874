import { Page } from '../../common/components/page/Page';
import { PreviousSearchesToolbar } from './PreviousSearchesToolbar';
import { PreviousSearchList } from './PreviousSearchList';

/** Brings an earlier search back to the page on which searches are set up. */
export const PreviousSearchesPage = () => (
  <Page pageName="previousSearches" header={<PreviousSearchesToolbar />}>
    <PreviousSearchList id="previous-search-list" />
  </Page>
);
