import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

export const PushNotifyRulesPage = () => (
  <Page
    pageName="analytic-rules"
    header={<Toolbar left={[<BackButton key="back" />]} title={KZ._('Analytic Rules')} />}
  >
    {null}
  </Page>
);
