import { Page } from '../../common/components/page/Page';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';

/** The partitions of every burglar alarm, with their zones. */
export const PartitionsPage = () => (
  <Page
    pageName="partitions-page"
    header={<Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Partitions')} />}
  >
    {null}
  </Page>
);
