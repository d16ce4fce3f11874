import type { ReactNode } from 'react';
import styles from './ListNote.module.css';

/** Says in the header of a list what its rows can't. */
export const ListNote = ({ role, children }: { role?: 'status'; children: ReactNode }) => (
  <p className={styles.note} role={role}>
    {children}
  </p>
);
