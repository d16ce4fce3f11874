/*
 * Draws one bar item as a list row, with its words, its icon and its tap all taken from a single
 * look that describeItem gives. The tap runs through useGuardedPress to tapItem and is handed to
 * the row only where isTappable agrees. Sensors bring their own icon and state components, while
 * other items are drawn from the look.
 */
import * as KZWEB2 from '../../../api-v2';
import { useGuardedPress } from '../../common/gestures/useGuardedPress';
import { SecurityIntegrationIcon } from '../../common/integrations/SecurityIntegrationIcon';
import { StateText } from '../../common/integrations/StateText';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import textStyles from '../../common/texts.module.css';
import { useStores } from '../../libs/useStores';
import styles from './AssociationDialogItem.module.css';
import {
  type BarItem,
  describeItem,
  getPressIdentity,
  isOneOfSeveral,
  isTappable,
  nameItem,
  tapItem,
} from './barItems';

/** An item as a row of the overflow menu or of its details: what a tap does, its name and its state. */
export function AssociationDialogItem({ item }: { item: BarItem }) {
  const { instance } = item;
  const { look, canTap, isAmbiguous } = useStores(() => {
    // Read once and passed on to isTappable, so that what the row says and whether it can be
    // tapped come from the same state.
    const look = describeItem(item);
    return { look, canTap: isTappable(item, look), isAmbiguous: isOneOfSeveral(item) };
  });
  const action = look.action || KZ._('No Actions Available');
  // A hook has to run on every render, so the press is made even for a row that can't be tapped
  // and is left out below. A busy item has no action.
  const press = useGuardedPress(
    getPressIdentity(item, look),
    look.isBusy ? undefined : () => tapItem(item, look.sensorAction),
  );
  // Kept as a constant, the check also narrows the type of `instance` wherever it is used below.
  const isSensor = instance instanceof KZWEB2.SecurityIntegrationsDeviceSensor;
  const state = isSensor ? <StateText item={instance} /> : <span className={styles.state}>{look.state}</span>;
  return (
    <ListItem
      {...(canTap && press)}
      label={nameItem(look, action)}
      left={
        isSensor ? (
          <SecurityIntegrationIcon sensor={instance} />
        ) : (
          <ListIconPrimary
            icon={look.icon}
            on={look.mark === 'on'}
            className={look.mark === 'present' ? styles.present : undefined}
          />
        )
      }
      lines={[
        // The last word may be the one that matters: "Arm (Away)" or "Arm (Stay)".
        <span key="action" className={textStyles.threeLines}>
          {action}
        </span>,
        <span key="name" className={textStyles.threeLines}>
          {look.name}
        </span>,
        state,
        ...(isSensor && isAmbiguous ? [instance.device.name] : []),
      ]}
    />
  );
}
