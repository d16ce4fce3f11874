import { Page } from '../../common/components/page/Page';
import { SoftTriggersList } from '../../lists/softtriggers/SoftTriggersList';
import { SoftTriggersToolbar } from './SoftTriggersToolbar';

const LIST_ID = 'soft-triggers-list';

/** The soft triggers of every recorder, to be switched by a tap. */
export const SoftTriggersPage = () => (
  <Page pageName="soft-triggers-page" header={<SoftTriggersToolbar id={LIST_ID} />}>
    <SoftTriggersList id={LIST_ID} />
  </Page>
);
