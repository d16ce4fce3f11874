import { useId } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { useGuardedPress } from '../../common/gestures/useGuardedPress';
import { Icons } from '../../common/icons/Icons';
import { describeTrigger, getTriggerStates } from '../../common/integrations/getStatusText';
import { StateText } from '../../common/integrations/StateText';
import { useUpdates } from '../../common/integrations/useUpdates';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';
import { placeOf } from '../../stores/aggregators/placeOf';
import { getOldStateTime } from '../../stores/aggregators/SecurityIntegrations';
import TapStore from '../../stores/TapStore';
import { switchTrigger } from '../../utils/switchTrigger';
import styles from './SoftTriggerListItem.module.css';

type SoftTriggerListItemProps = {
  softTrigger: KZWEB2.Trigger;
  /** Whether its switch is drawn as on: unless told otherwise, while the user wants it to be from here. */
  isOn?: (softTrigger: KZWEB2.Trigger) => boolean;
};

/** A soft trigger, which a tap switches. */
export function SoftTriggerListItem({
  softTrigger,
  isOn: findWhetherOn = TapStore.isWantedOn,
}: SoftTriggerListItemProps) {
  const { lines, isOn, isOld, identity } = useStores(() => ({
    lines: describe(softTrigger),
    isOn: findWhetherOn(softTrigger),
    isOld: getOldStateTime(softTrigger) !== undefined,
    identity: TapStore.getPressIdentity(softTrigger),
  }));
  const stateId = useId();
  useUpdates([softTrigger]);
  const { ref, onTap } = useGuardedPress(identity, () => switchTrigger(softTrigger));
  return (
    <ListItem
      ref={ref}
      left={
        <ListIconPrimary
          icon={isOn ? Icons.toggleOn : Icons.toggleOff}
          on={isOn && !isOld}
          className={styles.icon}
        />
      }
      lines={lines}
      right={
        <span id={stateId} className={styles.state}>
          <StateText item={softTrigger} />
        </span>
      }
      describedBy={stateId}
      isOn={isOn}
      onTap={onTap}
    />
  );
}

/** Whether a row may show a text because of its state, as one ends with "nor". */
export function mayNameState(text: string): boolean {
  const end = text.split(' ').at(-1) ?? '';
  return text !== '' && getTriggerStates().some((state) => matchesText([state], end));
}

/** Whether the row shows a text. Few texts have anything to do with the state, which costs far more than the names. */
SoftTriggerListItem.containsText = (
  { softTrigger }: Pick<SoftTriggerListItemProps, 'softTrigger'>,
  text: string,
  withState = mayNameState(text),
): boolean => matchesText([...describe(softTrigger), withState ? describeTrigger(softTrigger) : ''], text);

const describe = (trigger: KZWEB2.Trigger): string[] => [follow(trigger).name, ...placeOf(trigger)];
