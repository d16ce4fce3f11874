import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

/** A partition, with the cameras around it and its zones. */
export const PartitionPage = () => (
  <Page
    pageName="partition-page"
    header={<Toolbar left={[<BackButton key="back" />]} title={KZ._('Partition')} />}
  >
    {null}
  </Page>
);
