import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

/** A zone, with the cameras around it. */
export const ZonePage = () => (
  <Page pageName="zone-page" header={<Toolbar left={[<BackButton key="back" />]} title={KZ._('Zone')} />}>
    {null}
  </Page>
);
