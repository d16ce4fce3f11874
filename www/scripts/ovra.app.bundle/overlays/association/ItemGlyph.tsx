import { Icon } from '../../common/icons/Icon';
import { classNames } from '../../libs/classNames';
import type { ItemLook } from './barItems';
import styles from './ItemGlyph.module.css';

type ItemGlyphProps = { look: ItemLook; isRinged?: boolean };

/** An item over the picture: what it is, in the colour of its state. */
export const ItemGlyph = ({ look, isRinged = false }: ItemGlyphProps) => (
  <span
    className={styles.glyph}
    data-ringed={isRinged || undefined}
    data-sending={look.isSending || undefined}
  >
    <Icon icon={look.icon} className={classNames(styles.icon, look.mark && styles[look.mark])} />
    {look.isOld && <DoubtMark />}
  </span>
);

/** Says that a state may have changed since it was reported. */
export const DoubtMark = () => (
  <span className={styles.doubt} aria-hidden="true">
    ?
  </span>
);
