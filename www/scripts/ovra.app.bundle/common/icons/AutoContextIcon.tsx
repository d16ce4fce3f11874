import styles from './AutoContextIcon.module.css';
import { Icon } from './Icon';
import { Icons } from './Icons';

/** Marks a camera that has further streams, at the upper right corner of what it lies in. */
export const AutoContextIcon = ({ display = false }: { display?: boolean }) =>
  display && <Icon icon={Icons.autoContext} className={styles.icon} />;
