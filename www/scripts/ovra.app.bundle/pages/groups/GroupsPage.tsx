import { Page } from '../../common/components/page/Page';
import { GroupsList } from './GroupsList';
import { GroupsToolbar } from './GroupsToolbar';

const LIST_ID = 'groups-page-list';

/** What belongs together at the site: cameras, audio devices and soft triggers. */
export const GroupsPage = () => (
  <Page pageName="groups-page" header={<GroupsToolbar id={LIST_ID} />}>
    <GroupsList id={LIST_ID} />
  </Page>
);
