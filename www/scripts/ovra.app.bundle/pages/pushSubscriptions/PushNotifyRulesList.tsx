import { useEffect } from 'react';
import AnalyticActions from '../../actions/AnalyticActions';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { serverSelections } from '../../common/list/listState';
import type { ListOption } from '../../libs/ListTypes';
import { useStores } from '../../libs/useStores';
import { getServersFor } from '../../stores/aggregators/Server';
import { showLists } from '../../utils/showLists';
import { PushNotifyRulesListErrorItem } from './PushNotifyRulesListErrorItem';
import { PushNotifyRulesListItem } from './PushNotifyRulesListItem';
import type { DescribedRule } from './ruleRows';
import { SUBSCRIPTION_CHOICES } from './subscriptionChoices';

type PushNotifyRulesListProps = {
  id: string;
  /** Those that the filter text leaves. */
  rules: readonly DescribedRule[];
  /** How many there are without it. */
  total: number;
  ticked: ReadonlySet<string>;
  onRuleTap: (id: string, isTicked: boolean) => void;
};

type RuleRow = ListEntry<{
  rule: DescribedRule;
  selected: boolean;
  onTap: PushNotifyRulesListProps['onRuleTap'];
}>;

/** The analytic rules of all recorders, to be ticked. */
export function PushNotifyRulesList({ id, rules, total, ticked, onRuleTap }: PushNotifyRulesListProps) {
  useEffect(() => showLists([AnalyticActions.fetchAnalyticRules]), []);
  const selections = useStores(getMenuSelections);
  const header = (
    <ListHeader
      id={id}
      displayed={rules.length}
      total={total}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} rules.'),
        totalContent: KZ._('Displaying {0} rules.'),
        totalContentSingle: KZ._('Displaying {0} rule.'),
      }}
      selections={selections}
    />
  );
  const items = rules.map(
    (rule): RuleRow => ({
      key: `analytic-rule-${rule.id}`,
      content: renderRuleItem,
      rule,
      selected: ticked.has(rule.id),
      onTap: onRuleTap,
    }),
  );
  return (
    <List id={id} header={header} items={items} noItems={<PushNotifyRulesListErrorItem total={total} />} />
  );
}

const getMenuSelections = (): readonly ListOption[] => [
  ...SUBSCRIPTION_CHOICES,
  ...serverSelections(getServersFor('watch')),
];

const renderRuleItem: RuleRow['content'] = ({ rule, selected, onTap }) => (
  <PushNotifyRulesListItem rule={rule} selected={selected} onTap={onTap} />
);
