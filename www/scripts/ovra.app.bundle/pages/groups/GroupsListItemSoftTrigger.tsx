import { useEffect } from 'react';
import * as KZWEB2 from '../../../api-v2';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { Icons } from '../../common/icons/Icons';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { useStores } from '../../libs/useStores';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import { switchTrigger } from '../../utils/switchTrigger';
import styles from './GroupsListItemSoftTrigger.module.css';

type GroupsListItemSoftTriggerProps = { softTrigger: KZWEB2.Trigger };

const { off } = KZWEB2.triggerState;

/** A soft trigger of a group. While the row is on the screen, it shows what the recorder reports. */
export function GroupsListItemSoftTrigger({ softTrigger }: GroupsListItemSoftTriggerProps) {
  const isOn = useStores([SoftTriggerStore], () => softTrigger.state !== off);
  useEffect(() => {
    SoftTriggerActions.subscribeToTriggerUpdates(softTrigger);
    return () => void SoftTriggerActions.unsubscribeFromTriggerUpdates(softTrigger);
  }, [softTrigger]);
  return (
    <ListItem
      left={
        <ListIconPrimary icon={isOn ? Icons.toggleOn : Icons.toggleOff} on={isOn} className={styles.icon} />
      }
      lines={describe(softTrigger)}
      isOn={isOn}
      onTap={() => switchTrigger(softTrigger)}
    />
  );
}

GroupsListItemSoftTrigger.containsText = (
  { softTrigger }: GroupsListItemSoftTriggerProps,
  text: string,
): boolean => matchesText(describe(softTrigger), text);

const describe = ({ name, server }: KZWEB2.Trigger): string[] => [name, server.service.name, server.name];
