import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import type { DescribedRule } from './ruleRows';
import { TickBox } from './TickBox';

type PushNotifyRulesListItemProps = {
  rule: DescribedRule;
  selected: boolean;
  onTap: (id: string, isSelected: boolean) => void;
};

/** An analytic rule, which a tap ticks. */
export const PushNotifyRulesListItem = ({
  rule: { id, lines, icon, isDisabled },
  selected,
  onTap,
}: PushNotifyRulesListItemProps) => (
  <ListItem
    left={<ListIconPrimary icon={icon} />}
    lines={lines}
    right={<TickBox selected={selected && !isDisabled} />}
    selected={selected}
    isOn={selected && !isDisabled}
    disabled={isDisabled}
    onTap={() => onTap(id, selected)}
  />
);

PushNotifyRulesListItem.containsText = ({ lines }: DescribedRule, text: string): boolean =>
  matchesText(lines, text);
