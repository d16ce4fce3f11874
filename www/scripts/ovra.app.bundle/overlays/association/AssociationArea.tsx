import type { ReactNode } from 'react';
import styles from './AssociationArea.module.css';

type AssociationAreaProps = {
  bar: ReactNode;
  /** The overlays that lie further in, which never lie under the bar. */
  children: ReactNode;
};

/** Parts a panel between its association bar and all other overlays. They stay as they are when the bar comes. */
export const AssociationArea = ({ bar, children }: AssociationAreaProps) => (
  <div className={styles.area}>
    <div className={styles.rest}>{children}</div>
    {bar}
  </div>
);
