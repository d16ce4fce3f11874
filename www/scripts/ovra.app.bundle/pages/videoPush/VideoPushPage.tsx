import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

export const VideoPushPage = () => (
  <Page pageName="video-push" header={<Toolbar left={[<BackButton key="back" />]} />}>
    {null}
  </Page>
);
