import AnalyticActions from '../../actions/AnalyticActions';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { NoItems } from '../../common/list/NoItems';
import { useStores } from '../../libs/useStores';
import ServiceStore from '../../stores/ServiceStore';
import { RULE_FEATURE } from './ruleRows';

const HEADER = KZ.N_('No Available Analytic Rules');

/** Stands in place of rows. */
export function PushNotifyRulesListErrorItem({ total }: { total: number }) {
  const isSupported = useStores(() => ServiceStore.apiMethodSupportedAny(RULE_FEATURE));
  return isSupported ? (
    <NoItems
      call={AnalyticActions.fetchAnalyticRules}
      total={total}
      header={HEADER}
      body={KZ.N_('There are no analytic rules available for the current selection.')}
    />
  ) : (
    <DefaultEmptyList
      header={HEADER}
      body={KZ.N_(
        'Push notification functionality is not available for analytic rules.  Please update your web service(s).',
      )}
    />
  );
}
