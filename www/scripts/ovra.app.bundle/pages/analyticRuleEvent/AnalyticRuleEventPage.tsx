import { Page } from '../../common/components/page/Page';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { useStores } from '../../libs/useStores';
import AnalyticStore from '../../stores/AnalyticStore';
import { AnalyticRuleEventDetails } from './AnalyticRuleEventDetails';

/** Tells of one event of an analytic rule: what the camera has seen, and what the rule has found out. */
export function AnalyticRuleEventPage() {
  const event = useStores(AnalyticStore.getActiveEvent);
  return (
    <Page
      pageName="analytic-rule-event"
      header={<Toolbar left={[<BackButton key="back" />]} title={event?.rule.name} />}
    >
      {event ? <AnalyticRuleEventDetails event={event} /> : <DefaultEmptyList />}
    </Page>
  );
}
