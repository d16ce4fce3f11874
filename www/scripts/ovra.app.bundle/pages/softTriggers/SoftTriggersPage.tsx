import { Page } from '../../common/components/page/Page';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';

/** The soft triggers of every recorder. */
export const SoftTriggersPage = () => (
  <Page
    pageName="soft-triggers-page"
    header={<Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Soft Triggers')} />}
  >
    {null}
  </Page>
);
