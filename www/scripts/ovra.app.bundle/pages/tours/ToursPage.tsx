import { Page } from '../../common/components/page/Page';
import { ToursList } from './ToursList';
import { ToursToolbar } from './ToursToolbar';

const LIST_ID = 'tours-page-list';

/** The tours that the live page can be led through. */
export const ToursPage = () => (
  <Page pageName="tours-page" header={<ToursToolbar id={LIST_ID} />}>
    <ToursList id={LIST_ID} />
  </Page>
);
