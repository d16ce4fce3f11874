/*
 * Draws a camera's active items as images without buttons, so a tap lands on the panel beneath.
 * The items are parted into certain and doubtful ones while stores are read, and the certain ones
 * then go through the slots of the bar, where an overflow icon stands for what has no room. Each
 * mark reads its own look from the stores.
 */
import { partition } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { isSame, useStores } from '../../libs/useStores';
import { isStateOverdue } from '../../stores/aggregators/SecurityIntegrations';
import { AssociationBar } from './AssociationBar';
import {
  type BarItem,
  describeItem,
  getActiveAssociations,
  getItemKey,
  isOneOfSeveral,
  nameItem,
} from './barItems';
import { getEdge } from './edges';
import { DoubtMark, ItemGlyph } from './ItemGlyph';
import { OverflowIcon } from './OverflowIcon';
import styles from './StatusBar.module.css';
import { useBarItems } from './useBarItems';
import { useSlots } from './useSlots';

type StatusBarProps = { association: KZWEB2.Association; panelGroup: string };

/** What is active of a camera's items. It takes no touches: they are for the panel. */
export function StatusBar({ association, panelGroup }: StatusBarProps) {
  const items = useBarItems(association, panelGroup);
  const { active, isInDoubt } = useStores(() => {
    // An active item that may stand elsewhere isn't drawn but raises the question mark. An overdue
    // item raises it whether active or not, and leaves the bar unless it is alarming: an unlocked
    // lock goes, a forced door stays beside the question mark.
    const [doubtful, certain] = partition(getActiveAssociations(items), isOneOfSeveral);
    return {
      active: certain.filter((item) => !isOverdue(item) || isAlarming(item)),
      isInDoubt: doubtful.length > 0 || items.some(isOverdue),
    };
  }, isSame);
  const { bar, shown, overflow } = useSlots(association, active, items.length);
  return (
    <AssociationBar association={association}>
      {isInDoubt && (
        <span className={styles.doubt} role="img" aria-label={KZ._('State unknown')}>
          <DoubtMark />
        </span>
      )}
      <div ref={bar} className={styles.items}>
        {shown.map((item) => (
          <StatusItem key={getItemKey(item.instance)} item={item} />
        ))}
        {overflow.length > 0 && <OverflowIcon edge={getEdge(association)} className={styles.overflow} />}
      </div>
    </AssociationBar>
  );
}

/** Nobody knows whether such an item is active. */
const isOverdue = ({ instance }: BarItem): boolean =>
  !(instance instanceof KZWEB2.AudioDevice) && isStateOverdue(instance);

/** An alarm stays until somebody knows better. */
const isAlarming = (item: BarItem): boolean => describeItem(item).mark === 'alarmed';

/**
 * With no action to offer, its label starts with the state, as in "Unlocked, Side Gate Lock".
 */
function StatusItem({ item }: { item: BarItem }) {
  const look = useStores(() => describeItem(item));
  return (
    <span className={styles.item} role="img" aria-label={nameItem(look, look.state)}>
      <ItemGlyph look={look} />
    </span>
  );
}
