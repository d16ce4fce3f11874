/*
 * Lays out one action as a dialog line: its icon, then title, content and status below each other.
 * What is not drawn goes through `useItemHandlers`, which supplies the handlers of the line.
 */
import { DialogLine } from '../../common/components/DialogLine';
import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import type { ActionMenuItemData } from '../../types/ActionMenu';
import styles from './ListMenu.module.css';
import { StatusLine } from './StatusLine';
import { useItemHandlers } from './useItemHandlers';

/** An action as a line of the list. */
export function ListMenuItem({ icon, title, content, status, disabled, ...handlers }: ActionMenuItemData) {
  // `onClick` is taken out because `DialogLine` expects it as `onTap`; the others are passed on as
  // they are.
  const { onClick, ...holdProps } = useItemHandlers(handlers);
  return (
    <DialogLine {...holdProps} disabled={disabled} onTap={onClick} className={styles.item}>
      {icon}
      <span className={styles.texts}>
        <span className={classNames(textStyles.oneLine, styles.title)}>{title}</span>
        <span className={textStyles.oneLine}>{content}</span>
        <StatusLine status={status} />
      </span>
    </DialogLine>
  );
}
