import type { ReactNode } from 'react';
import styles from './ListFilterSection.module.css';

/** The line below a filter box, with its first part at the left and its last at the right. */
export const ListFilterSection = ({ children }: { children?: ReactNode }) => (
  <div className={styles.section}>{children}</div>
);
