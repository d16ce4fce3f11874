import { ListItem } from '../../common/list/ListItem';
import styles from './ClearInputItem.module.css';

/** Takes back which sound was chosen. */
export const ClearInputItem = ({ onTap }: { onTap?: () => void }) => (
  <ListItem className={styles.clear} lines={[KZ._('Remove Audio Input')]} onTap={() => onTap?.()} />
);
