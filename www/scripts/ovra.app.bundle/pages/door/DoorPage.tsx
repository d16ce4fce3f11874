import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

/** A door, with the cameras around it and all that belongs to it. */
export const DoorPage = () => (
  <Page pageName="door-page" header={<Toolbar left={[<BackButton key="back" />]} title={KZ._('Door')} />}>
    {null}
  </Page>
);
