import textStyles from '../../common/texts.module.css';
import type { ActionMenuItemData } from '../../types/ActionMenu';
import styles from './RotaryMenu.module.css';
import { StatusLine } from './StatusLine';
import { useItemHandlers } from './useItemHandlers';

/**
 * The selected action in words, within the ring. It takes taps and presses like its icon; keys and screen readers have
 * the button on the ring.
 */
export const RotaryMenuSelection = ({ title, content, status, ...handlers }: ActionMenuItemData) => (
  <div {...useItemHandlers(handlers)} className={styles.selection}>
    <strong className={styles.title}>{title}</strong>
    {content && <strong className={textStyles.oneLine}>{content}</strong>}
    <StatusLine status={status} />
  </div>
);
