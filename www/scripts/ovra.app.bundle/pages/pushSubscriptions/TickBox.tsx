import { CheckboxIcon } from '../../common/icons/CheckboxIcon';
import styles from './TickBox.module.css';

/** Shows at the end of a row whether it is ticked. */
export const TickBox = ({ selected }: { selected: boolean }) => (
  <CheckboxIcon selected={selected} className={styles.box} />
);
