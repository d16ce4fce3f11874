import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

export const VideoPushTargetsPage = () => (
  <Page
    pageName="video-push-targets-page"
    header={<Toolbar left={[<BackButton key="back" />]} title={KZ._('VideoPush Send')} />}
  >
    {null}
  </Page>
);
