import { useCallback } from 'react';
import { Page } from '../../common/components/page/Page';
import { useListState } from '../../common/list/listState';
import { AnalyticSubscription } from '../../libs/push/AnalyticSubscription';
import { useStores } from '../../libs/useStores';
import AnalyticStore from '../../stores/AnalyticStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import { getAnalyticRuleKey } from '../../types/StoreUtils';
import { PushNotifyRulesList } from './PushNotifyRulesList';
import { PushNotifyRulesListItem } from './PushNotifyRulesListItem';
import { PushNotifyRulesToolbar } from './PushNotifyRulesToolbar';
import { getRules } from './ruleRows';
import { SelectionBar } from './SelectionBar';
import { UpdateWebservicesDialog } from './UpdateWebservicesDialog';
import { useWorkingSelection } from './useWorkingSelection';

const LIST_ID = 'push-notify-rules-page';

/** Lets the user choose the analytic rules that this phone is notified of. */
export function PushNotifyRulesPage() {
  const selection = useWorkingSelection(PushNotificationsStore.getAnalyticSubscriptions);
  const { ticked, tick, untick } = selection;
  const { filterText, sort, selection: choice } = useListState(LIST_ID);
  const rules = useStores(() => getRules(choice, ticked, sort));
  const shown = filterText
    ? rules.filter((rule) => PushNotifyRulesListItem.containsText(rule, filterText))
    : rules;
  const handleRuleTap = useCallback(
    (id: string, isTicked: boolean) => (isTicked ? untick([id]) : tick(subscribeTo(id))),
    [tick, untick],
  );

  return (
    <Page
      pageName="analytic-rules"
      header={<PushNotifyRulesToolbar id={LIST_ID} />}
      footer={<SelectionBar selection={selection} shown={shown.map(({ id }) => id)} />}
    >
      <UpdateWebservicesDialog isDue={rules.some(({ isDisabled }) => isDisabled)} />
      <PushNotifyRulesList
        id={LIST_ID}
        rules={shown}
        total={rules.length}
        ticked={ticked}
        onRuleTap={handleRuleTap}
      />
    </Page>
  );
}

const subscribeTo = (id: string): readonly AnalyticSubscription[] =>
  AnalyticStore.getAnalyticRules()
    .filter((rule) => getAnalyticRuleKey(rule) === id)
    .map((rule) => new AnalyticSubscription(rule, id));
