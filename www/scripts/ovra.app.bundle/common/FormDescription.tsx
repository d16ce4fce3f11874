import type { ReactNode } from 'react';
import styles from './FormDescription.module.css';

/** Says in small grey type how a form is filled in. */
export const FormDescription = ({ children }: { children: ReactNode }) => (
  <div className={styles.description}>{children}</div>
);
