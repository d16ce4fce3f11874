import { memo } from 'react';
import { Button } from '../../common/buttons/Button';
import { useGuardedPress } from '../../common/gestures/useGuardedPress';
import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import { isSame, useStores } from '../../libs/useStores';
import { useTexts } from '../../libs/useTexts';
import SettingsStore from '../../stores/SettingsStore';
import styles from './AssociationBarItem.module.css';
import {
  type BarItem,
  describeItem,
  getItemKey,
  getPressIdentity,
  isOneOfSeveral,
  nameItem,
  tapItem,
} from './barItems';
import { ItemGlyph } from './ItemGlyph';

type AssociationBarItemProps = {
  item: BarItem;
  /** Opens the details of the item with this key. */
  onOpen: (key: string) => void;
};

/** A button on the bar. A tap does what the item's state calls for, and a long press opens its details. */
export const AssociationBarItem = memo(({ item, onOpen }: AssociationBarItemProps) => {
  useTexts();
  const { look, hasLabel, isAmbiguous } = useStores(() => ({
    look: describeItem(item),
    hasLabel: SettingsStore.getAssociationLabelsEnabled(),
    isAmbiguous: isOneOfSeveral(item),
  }));
  const open = () => onOpen(getItemKey(item.instance));
  const act = look.isBusy ? undefined : () => tapItem(item, look.sensorAction);
  // Where the glyph can't tell what a tap would do, or to what, the details say it in words.
  const opensDetails = item.isStatusOnly || look.isOld || isAmbiguous;
  const press = useGuardedPress(`${opensDetails} ${getPressIdentity(item, look)}`, opensDetails ? open : act);
  return (
    <Button
      {...press}
      className={styles.item}
      label={nameItem(look, opensDetails ? KZ._('Details') : look.action || KZ._('No Actions Available'))}
      aria-description={look.state}
      onTapHold={open}
    >
      <ItemGlyph look={look} isRinged />
      {hasLabel && <span className={classNames(textStyles.sixLines, styles.name)}>{look.name}</span>}
    </Button>
  );
}, isSame);
