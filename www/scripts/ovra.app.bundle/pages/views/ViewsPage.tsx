import { Page } from '../../common/components/page/Page';
import { ViewsList } from './ViewsList';
import { ViewsToolbar } from './ViewsToolbar';

const LIST_ID = 'views-page-list';

/** Everything that the live page can be arranged by: the views of this device, and those of all recorders. */
export const ViewsPage = () => (
  <Page pageName="views-page" header={<ViewsToolbar id={LIST_ID} />}>
    <ViewsList id={LIST_ID} />
  </Page>
);
