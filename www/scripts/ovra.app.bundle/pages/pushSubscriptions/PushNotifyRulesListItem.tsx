import { useId } from 'react';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import textStyles from '../../common/texts.module.css';
import type { DescribedRule } from './ruleRows';
import { TickBox } from './TickBox';

type PushNotifyRulesListItemProps = {
  rule: DescribedRule;
  selected: boolean;
  onTap: (id: string, isSelected: boolean) => void;
};

/** An analytic rule, which a tap ticks. */
export const PushNotifyRulesListItem = ({
  rule: { id, lines, icon, type, isDisabled },
  selected,
  onTap,
}: PushNotifyRulesListItemProps) => {
  const typeId = useId();
  return (
    <ListItem
      left={
        <>
          <ListIconPrimary icon={icon} />
          <span id={typeId} className={textStyles.spoken}>
            {type}
          </span>
        </>
      }
      describedBy={type && typeId}
      lines={lines}
      right={<TickBox selected={selected && !isDisabled} />}
      selected={selected}
      isOn={selected && !isDisabled}
      disabled={isDisabled}
      onTap={() => onTap(id, selected)}
    />
  );
};

PushNotifyRulesListItem.containsText = ({ lines }: DescribedRule, text: string): boolean =>
  matchesText(lines, text);
