import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import { useStores } from '../../libs/useStores';
import type { ActionMenuItemData } from '../../types/ActionMenu';
import styles from './StatusLine.module.css';

type StatusLineProps = Pick<ActionMenuItemData, 'status'>;

/** What an action is doing. One that changes keeps its line, so that nothing moves under the finger. */
export const StatusLine = ({ status }: StatusLineProps) => (
  <span
    role="status"
    className={classNames(textStyles.oneLine, styles.status)}
    data-live={typeof status === 'function' || undefined}
  >
    {useStores(() => (typeof status === 'function' ? status() : status))}
  </span>
);
