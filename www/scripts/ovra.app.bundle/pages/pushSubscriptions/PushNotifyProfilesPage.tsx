import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

export const PushNotifyProfilesPage = () => (
  <Page
    pageName="push-notify-profiles-page"
    header={<Toolbar left={[<BackButton key="back" />]} title={KZ._('Event Monitor Profiles')} />}
  >
    {null}
  </Page>
);
