import { Page } from '../../common/components/page/Page';
import { PartitionsList } from '../../lists/partitions/PartitionsList';
import { PartitionsToolbar } from './PartitionsToolbar';

const LIST_ID = 'partitions-list';

/** The partitions of every burglar alarm, with their zones. */
export const PartitionsPage = () => (
  <Page pageName="partitions-page" header={<PartitionsToolbar id={LIST_ID} />}>
    <PartitionsList id={LIST_ID} />
  </Page>
);
