import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

export const AnalyticRuleEventPage = () => (
  <Page pageName="analytic-rule-event" header={<Toolbar left={[<BackButton key="back" />]} />}>
    {null}
  </Page>
);
